import type { CallPictures } from "@/chat/manager/call/call_pictures";
import { currentCall } from "@/chat/manager/current_call";
import { RtcPlugin } from "@/common/plugin/rtc_plugin";
import { answerBeforePage } from "@/common/util/dialog_queue";
import { phoneStore } from "@/common/util/learner";
import {
  checkPermissions,
  executeWithPermission,
  executeWithPermissions,
  permissionQuestion,
} from "@/common/util/permission_guards";
import { Alog } from "@/packages/zr_alog/alog";
import { Live } from "@/toolkit/live";
import { platform } from "@/toolkit/platform";
import { Screen } from "@/toolkit/screen";
import { wait } from "@/toolkit/timer";

const refusedKey = "chat_permission_refused";
const questionPause = 300;
const turningTime = 500;

const log = (text: string) => void Alog.info("video chat view", text);

/** The learner's camera, as far as she allows it. */
export class CallCamera {
  /** False once it was found that she does not. */
  readonly isPermitted = new Live(true);
  /** Of the picture's sides; missing while there is no place for the picture. */
  private ratio: number | undefined;
  private isStarting = false;

  constructor(private readonly pictures: CallPictures) {}

  /** There is a place for the picture. Who was invited has been asked for the camera already. */
  open(ratio: number, { isInvited }: { isInvited: boolean }): void {
    this.ratio = ratio;
    void this.startIfPermitted(isInvited);
  }

  close(): void {
    this.ratio = undefined;
  }

  private async startIfPermitted(isInvited: boolean): Promise<void> {
    const notice = answerBeforePage();
    if (notice) {
      log("等待隐私授权");
      await notice;
      log("隐私授权完成");
    }
    if (isInvited) return this.look();
    const store = await phoneStore();
    if (!store.getBool(refusedKey)) {
      await this.look({ start: false });
      return this.ask();
    }
    await this.look();
    if (await checkPermissions(["camera", "microphone"])) store.remove(refusedKey);
  }

  private async look({ start = true } = {}): Promise<void> {
    this.isPermitted.value = await checkPermissions(["camera"]);
    if (start && this.isPermitted.value) void this.start();
  }

  private async ask(): Promise<void> {
    await wait(questionPause);
    // A second question would be dropped.
    while (permissionQuestion) await permissionQuestion.promise;
    if (this.ratio === undefined) return;
    await executeWithPermissions({
      permissions: ["camera", "microphone"],
      showDenyPermissionDialog: false,
      executeCallback: () => void this.start(),
      onRefuse: () => void this.takeRefusal(),
    });
  }

  private async takeRefusal(): Promise<void> {
    void (await phoneStore()).setBool(refusedKey, true);
    await this.look();
  }

  readonly askAgain = (): void => {
    executeWithPermission({ permission: "camera", executeCallback: () => void this.start() });
  };

  /** Tries until the host has it. */
  async start(): Promise<void> {
    if (this.isStarting) return;
    this.isStarting = true;
    // The screen may still be turning.
    const { width, height } = new Screen();
    if (width > height) await wait(turningTime);
    while (this.isMissing && !(await this.hasStarted())) {
      log("retry init rtc.");
      await wait(platform.isAndroid ? 3000 : 1000);
    }
    this.isStarting = false;
  }

  private get isMissing(): boolean {
    return this.ratio !== undefined && !this.pictures.local.value;
  }

  private async hasStarted(): Promise<boolean> {
    const rtc = RtcPlugin.instance;
    const isOn = await rtc.initRtcLocalView(this.ratio ?? 1).catch(() => false);
    if (this.ratio === undefined) {
      // The page went while the camera was starting, and nobody else puts it away.
      if (!currentCall.value) rtc.dispose();
    } else if (isOn) {
      this.isPermitted.value = true;
      this.pictures.onCameraStarted();
    }
    return isOn === true;
  }
}
