// Screens as people see them, for tests.
#pragma once

#include <functional>
#include <set>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIWindow;

namespace CorvinaStoreUI {

void resetSystem();  // in the set-up of test fixtures; with the sample host's texts and pictures

// Shows something on phone, tablet and Mac and turns each to dark, to the largest text and to right to left. Whenever
// all has come to rest, `check` gets the name of the form, "tablet dark". `pictures/<name> tablet.png` shows all four.
void showInEachForm(const std::string& name, const std::function<void(const Ref<UIWindow>& window)>& show,
                    const std::function<void(const Ref<UIWindow>& window, const std::string& form)>& check,
                    const std::set<std::string>& devices = {"phone", "tablet", "mac"});

}

}
