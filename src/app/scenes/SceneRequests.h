#pragma once

#include "app/context/PageContext.h"
#include "app/context/SilenceWatch.h"
#include "app/hub/ParameterPost.h"

#include <deque>

/// A field of a request: a text with a NUL behind it.
struct sTerminatedText {
    std::string mText;

    static void Fields(auto &Record, auto &Fields) { Fields.TerminatedText(Record.mText, Record.mText.size()); }
};

/// A method with its data.
cZuNetMessage SceneMessage(UWORD Method, const auto &...Fields)
{
    cZuNetMessage Message;
    Message.mMethod = Method;
    Message.SetValues(Fields...);
    return Message;
}

/// What the pages want of the unit's scene manager, in the order in which the user has asked for it. Answers don't say
/// what they belong to, so one request is under way at a time. What the end of one asks for comes before the others.
/// GUI thread.
class cSceneRequests : public QObject {
public:
    enum eOutcome { eDone, eRefused, eUnanswered };
    using fEnded = std::function<void(eOutcome, const cZuNetMessage &Answer)>;

    /// A message that is not answered.
    struct sCommand {
        std::string mObject;
        cZuNetMessage mMessage;
    };

    /// Name begins those of its net objects.
    cSceneRequests(cPageContext &Context, const std::string &Name);

    /// The command goes right before the question: it gives an object the state that the question adds to a scene, or
    /// it is an edit whose result the question reads.
    void Ask(cZuNetMessage Question, fEnded Ended, std::optional<sCommand> Before = {});
    /// The same with a command that is made only when its turn has come, from what was asked before it.
    void AskAfter(std::function<sCommand()> Before, cZuNetMessage Question, fEnded Ended);
    /// For a method of the scene manager that is not answered.
    void Command(cZuNetMessage Message);
    /// Calls as soon as all that was asked for until now has ended.
    void Then(std::function<void()> Call);
    bool IsBusy() const { return !mWaiting.empty(); }
    /// Of what is not done yet, something changes the unit's scenes.
    bool IsChanging() const;

private:
    struct sRequest {
        std::function<sCommand()> mBefore;
        std::optional<cZuNetMessage> mQuestion;
        fEnded mEnded;
    };

    void Enter(sRequest Request);
    void StartNext();
    void OpenPost();
    void TakeAnswers();
    void End(eOutcome Outcome, const cZuNetMessage &Answer);

    cPageContext &mContext;
    const std::string mName;
    std::deque<sRequest> mWaiting;
    /// Runs while the first of them is under way.
    cSilenceWatch mSilence;
    std::unique_ptr<cPollLocked<cParameterPost>> mPost;
    int mPosts = 0;
    /// The scene manager and the objects that a scene can hold besides settings.
    cPollLocked<cUnitCommands> mCommands{mName + " Requests", UWORD(8)};
};
