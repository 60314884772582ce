import type { Id } from "@/channels/service/values";

/** A top-up on offer. */
export interface ProductOffer {
  id: Id;
  /** Its name in the App Store. */
  iap_id?: string;
  name?: string;
  /** What it costs, and what is added to the balance. */
  price: number;
  amount: number;
}

export interface TopUpState {
  /** 0 is open, 1 failed, 2 paid. */
  status: number;
}

/** Top-ups, and courses for money. */
export interface PayRoutes {
  "GET /qz_pay/v1/product": { data: ProductOffer[] };
  /** Begins a top-up. */
  "POST /qz_pay/v1/create_order": {
    args: {
      amount: number;
      order_title: string;
      /** The course for which money is missing. */
      course_id?: Id;
      /** 2 is an iPhone, 3 Android. */
      platform: number;
      /** 1 on an iPhone, else 2. */
      pay_channel: number;
    };
    data: {
      order_id: Id;
      /** By this name the payment platform knows the order. */
      marvoll_order_id: Id;
      /** For the payment platform. */
      timestamp: number;
    };
  };
  "GET /qz_pay/v1/order": {
    args: { order_id: Id };
    data: { order: TopUpState };
  };
  /** Buys a course from her balance. One that is hers already is a success, and costs nothing. */
  "POST /qz_pay/v1/exchange": {
    args: {
      course_id: Id;
      /** Its price. */
      amount: number;
    };
    /** The number of the bill. */
    data: { bill_no: number };
  };
}
