#pragma once

#include <string>
#include <vector>

// The other waiting queue for buildings that the shop sells.
class QueueOffer {
public:
    static std::vector<std::string> GetQueueShopIds();
    static bool GetIsQueueShopItem(const std::string& icon);
    // The list price.
    static float GetQueueYuanjia();
    static bool GetShowDrop();
    // When the player was last told of it.
    static void PlayerPrefsSetShopPush(const std::string& day);
    static std::string PlayerPrefsGetShopPush();
};
