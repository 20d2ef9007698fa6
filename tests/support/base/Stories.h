#pragma once

#include <gtest/gtest.h>
#include <rapidcheck.h>

#include <cstdlib>

/// Tells many stories, which are the steps of a property's arguments, and always the same ones. One that fails is
/// shortened to what matters. RC_PARAMS="seed=1 max_success=1000" goes on a hunt for others.
template <class tStory>
void TellStories(int Count, tStory &&Story)
{
    auto Params = rc::detail::configuration().testParams;
    if (!std::getenv("RC_PARAMS")) {
        Params.seed = 1;
        Params.maxSuccess = Count;
    }
    const auto Result = rc::detail::checkTestable(std::forward<tStory>(Story), rc::detail::TestMetadata(), Params);
    if (!Result.template is<rc::detail::SuccessResult>()) {
        std::ostringstream Text;
        rc::detail::printResultMessage(Result, Text);
        ADD_FAILURE() << Text.str();
    }
}
