import { alogChannel, type AlogMethods } from "@/channels/alog";

type Text = string | null | undefined;

/** Writes lines to the host's log, in the order of the calls. Each class has a tag of its own. */
export const Alog = {
  debug: (tag: Text, message: Text) => write("alog_debug", tag, message),
  info: (tag: Text, message: Text) => write("alog_info", tag, message),
  warn: (tag: Text, message: Text) => write("alog_warn", tag, message),
  error: (tag: Text, message: Text) => write("alog_error", tag, message),
};

async function write(method: keyof AlogMethods, tag: Text, message: Text): Promise<void> {
  await alogChannel.invoke(method, { tag: tag ?? null, message: message ?? null });
}
