/*
 * Asks for the present value behind an edit and knows the answer by its method number. EditHasLeft
 * puts a question or marks the one that is out for repetition; TakeAnswer restores the parameter's
 * method, or asks again when the answer is outdated.
 */
#include "CrossingEdits.h"

#include <algorithm>

cCrossingEdits::cCrossingEdits(cNetObject &Object)
    : mObject(Object), mFirstAnswer(PARAMETER_BASE + Object.GetNumberOfParameters())
{
}

void cCrossingEdits::EditHasLeft(UWORD Method)
{
    const auto Question = std::ranges::find(mQuestions, Method, &sQuestion::mMethod);
    if (Question == mQuestions.end())
        Ask(Method);
    else
        Question->mOnceMore = true;
}

std::vector<UWORD> cCrossingEdits::ForgetQuestions()
{
    std::vector<UWORD> Unanswered;
    std::ranges::transform(mQuestions, std::back_inserter(Unanswered), &sQuestion::mMethod);
    mQuestions.clear();
    return Unanswered;
}

bool cCrossingEdits::IsAsked(UWORD Method) const
{
    return std::ranges::find(mQuestions, Method, &sQuestion::mMethod) != mQuestions.end();
}

// Answer numbers run down from 0xFFFF to mFirstAnswer and then start at 0xFFFF again; the initial
// 0 leads there too.
void cCrossingEdits::Ask(UWORD Method)
{
    // A number of its own: nothing that is still on its way can be taken for the answer.
    mLastAnswer = mLastAnswer > mFirstAnswer ? UWORD(mLastAnswer - 1) : 0xFFFF;
    mQuestions.push_back({Method, mLastAnswer});
    mObject.FetchFollowed(Method, mLastAnswer);
}

bool cCrossingEdits::TakeAnswer(cZuNetMessage &Answer)
{
    const auto Found = std::ranges::find(mQuestions, Answer.mMethod, &sQuestion::mAnswer);
    if (Found == mQuestions.end())
        return false;
    // Copied, because the erase invalidates Found and Ask appends to the same vector.
    const sQuestion Question = *Found;
    mQuestions.erase(Found);
    Answer.mMethod = Question.mMethod;
    if (Question.mOnceMore)
        Ask(Question.mMethod);
    return !Question.mOnceMore;
}
