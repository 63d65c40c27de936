// Letters mix with what lies behind them by its brightness: whoever mixes pictures has to know where there are any.
#pragma once

long paintedLetters();  // how often some were painted, anywhere
