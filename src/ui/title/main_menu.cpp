#include "ui/title/main_menu.h"
