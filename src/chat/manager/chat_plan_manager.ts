import { ChatPlanConfig } from "@/chat/model/call_records";

export class ChatPlanManager {
  static readonly instance = new ChatPlanManager();

  config = new ChatPlanConfig();

  private constructor() {}
}
