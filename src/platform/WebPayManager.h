#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

struct PayItemSO;

// Payment on a web page, which opens in the system's browser. Who publishes the game writes the page's address into the
// data file; without one nothing costs money. Only the payment service can say that something was paid, and how much:
//     ADDRESS/?widout_trade_no=ORDER&widsubject=…&widtotal_fee=6          the page that takes the money
//     ADDRESS/query_order.php?out_trade_no=ORDER,ORDER                    answers with the state of the orders
// Orders are remembered until the service has told how they ended. Stands in the scene "Game".
class WebPayManager : public Component {
    COMPONENT(WebPayManager, Component)
public:
    // Asks what became of pending orders. Only a safe address (see Http.h).
    static void Start(const std::string& address);
    static bool IsAvailable();
    static void Pay(const PayItemSO& item);

    // {"status": "success", "orders": [{"out_trade_no": ORDER, "trade_status": "TRADE_SUCCESS", "money": "6", "get": "0"}]}
    static void ReceiveOrders(const std::string& answer);

protected:
    void OnCreate() override { Instance = this; }
    void OnStart() override { Start(_address); }

private:
    Routine CheckOrders();

    static inline Static<Ref<WebPayManager>> Instance;

    std::string _address;
    Routine _checking;
};
