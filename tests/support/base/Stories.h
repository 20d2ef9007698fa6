#pragma once

#include <gtest/gtest.h>
#include <rapidcheck.h>

#include <cstdlib>

inline rc::detail::TestParams ParamsOfStories(int Count)
{
    // RapidCheck reads it once, and says what it has read.
    static const bool IsHunt = std::getenv("RC_PARAMS");
    setenv("RC_PARAMS", "seed=1", false);
    auto Params = rc::detail::configuration().testParams;
    if (!IsHunt)
        Params.maxSuccess = Count;
    return Params;
}

/// Tells many stories, which are the steps of a property's arguments, and always the same ones. One that fails is
/// shortened to what matters. RC_PARAMS="seed=2 max_success=1000" goes on a hunt for others.
template <class tStory>
void TellStories(int Count, tStory &&Story)
{
    const auto Result =
        rc::detail::checkTestable(std::forward<tStory>(Story), rc::detail::TestMetadata(), ParamsOfStories(Count));
    if (!Result.template is<rc::detail::SuccessResult>()) {
        std::ostringstream Text;
        rc::detail::printResultMessage(Result, Text);
        ADD_FAILURE() << Text.str();
    }
}
