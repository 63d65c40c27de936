/*
 * Stores the appearance that a list layout configuration is made with.
 */
#include "Platform/UIKit/Collections/UICollectionLayoutListConfiguration.h"

UICollectionLayoutListConfiguration::UICollectionLayoutListConfiguration(Appearance appearance)
    : appearance(appearance) {}
