#pragma once

void resetUIKit();  // in the set-up of test fixtures: what the process shares is as new; also resets Foundation
