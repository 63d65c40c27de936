// Screens as people see them, for tests.
#pragma once

#include <functional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

class UIWindow;

namespace CorvinaStoreUI {

void resetSystem();  // in the set-up of test fixtures; with the sample host's texts and pictures

// Shows something on phone, tablet and Mac, each light, dark, right to left and in the largest text. Once all has come
// to rest, `check` gets the window and the name of the form, "tablet dark". `pictures/<name> tablet.png` shows the
// four.
void showInEachForm(const std::string& name, const std::function<void(const Ref<UIWindow>& window)>& show,
                    const std::function<void(const Ref<UIWindow>& window, const std::string& form)>& check);

}
