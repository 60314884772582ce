import type { Id } from "@/channels/service/values";

/** What a code gives. */
export interface CourseOffer {
  course_id: Id;
  name?: string;
  cover_image: string;
}

export interface RedeemedCourse {
  /** Without it a code whose answer got lost reads as not taken. */
  course_id: Id;
  name: string;
  /** In seconds since the epoch. */
  redeem_time: string;
}

/** Codes that become courses, as "MIRE-LO26-COFF-EE12". */
export interface RedeemRoutes {
  "GET /qz_pay/v1/redeem_code_info": {
    args: { redeem_code: string };
    data: { course: CourseOffer };
  };
  "POST /qz_pay/v1/redeem": {
    args: { redeem_code: string };
    data: {
      success_msg?: string;
      /** One, or several. */
      course_id?: Id | Id[];
    };
  };
  "GET /qz_pay/v1/redeem_record": { data: { details: RedeemedCourse[] | null } };
}
