#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

struct PayItemSO;

// Lets players pay with money on a web page, which opens in the system's browser. The publisher writes the address of
// the payment service into the data file. Without an address, nothing costs money. The game gives out only what the
// service reports as paid:
//     ADDRESS/?widout_trade_no=ORDER&widsubject=…&widtotal_fee=6          the page that takes the money
//     ADDRESS/query_order.php?out_trade_no=ORDER,ORDER                    answers with the state of the orders
// Orders are stored until the service reports that they are paid or closed. Stands in the scene "Game".
class WebPayManager : public Component {
    COMPONENT(WebPayManager, Component)
public:
    // Asks the service about the stored orders. Does nothing if the address isn't safe; see Http.h.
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
