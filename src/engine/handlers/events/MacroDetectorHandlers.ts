import { unzlibSync } from 'fflate';
import { errorText } from '../../../core/errorText';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { addChatMessage } from '../../../player/chat/addChatMessage';
import { chatLog } from '../../../player/chat/chatLog';
import { ChatFilter, ChatType } from '../../../player/chat/lineKinds';
import { openUnasked } from '../../../ui/window/layers';
import { CaptchaAnswer } from '../../../windows/events/captcha/CaptchaAnswer';
import { CaptchaPreview } from '../../../windows/events/captcha/CaptchaPreview';
import { CaptchaSelector } from '../../../windows/events/captcha/CaptchaSelector';
import { CaptchaUpload } from '../../../windows/events/captcha/CaptchaUpload';

const { ZC } = PACKET;

const GO_AHEAD = 0;
const ANSWERED_RIGHTLY = 2;
const FIRST_CHANCE = { tries: 3, seconds: 60 } as const;
/** Messages for the game master who has requested a captcha test, by the status of the answer. */
const APPLY_MESSAGES = [2877, 2878, 2879];

/** The compressed picture that has been announced, and how much of it has come. */
let download: { readonly imageData: Uint8Array; currentOffset: number } | undefined;

function announce({ imageSize }: { readonly imageSize: number }): void {
    download = { imageData: new Uint8Array(imageSize), currentOffset: 0 };
}

/** Adds a part. Returns the picture when it is complete. */
function gather(part: Uint8Array): Uint8Array | undefined {
    if (!download) return undefined;
    const { imageData, currentOffset } = download;
    const fitting = part.subarray(0, imageData.length - currentOffset);
    imageData.set(fitting, currentOffset);
    download.currentOffset += fitting.length;
    if (download.currentOffset < imageData.length) return undefined;
    download = undefined;
    try {
        // The captcha's window must open before the next packet, which may correct the number of tries and the time. So
        // the picture is unpacked synchronously.
        return unzlibSync(imageData);
    } catch (error) {
        console.error(`[MacroDetectorHandlers] The captcha picture is damaged: ${errorText(error)}`);
        return undefined;
    }
}

function onCaptchaPart({ imageData }: { readonly imageData: Uint8Array }): void {
    const picture = gather(imageData);
    if (!picture) return;
    CaptchaAnswer.setImage(picture);
    CaptchaAnswer.setData(FIRST_CHANCE.tries, FIRST_CHANCE.seconds);
    openUnasked(() => CaptchaAnswer.show());
}

function onPreviewPart({ imageData }: { readonly imageData: Uint8Array }): void {
    const picture = gather(imageData);
    if (!picture) return;
    CaptchaPreview.setImage(picture);
    CaptchaPreview.show();
}

function onUploadAnswer({ captchaKey, captchaFlag }: PacketOf<typeof ZC.ACK_UPLOAD_MACRO_DETECTOR>): void {
    if (captchaFlag === GO_AHEAD) CaptchaUpload.uploadParts(captchaKey);
    else CaptchaUpload.uploadError();
}

function onApplied({ status }: { readonly status: number }): void {
    if (status in APPLY_MESSAGES) addChatMessage(APPLY_MESSAGES[status]);
    else chatLog.add(`Unknown status: ${status}`, ChatType.ERROR, ChatFilter.PUBLIC_LOG);
}

/** The check against bots: captchas go up from game masters and come down to players, compressed and in parts. */
export const MacroDetectorHandlers = {
    init(): void {
        hookPackets([
            handle(ZC.ACK_UPLOAD_MACRO_DETECTOR, onUploadAnswer),
            handle(ZC.COMPLETE_UPLOAD_MACRO_DETECTOR_CAPTCHA, () => CaptchaUpload.uploadSuccess()),
            handle(ZC.ACK_APPLY_MACRO_DETECTOR, onApplied),
            handle(ZC.APPLY_MACRO_DETECTOR, announce),
            handle(ZC.APPLY_MACRO_DETECTOR_CAPTCHA, onCaptchaPart),
            handle(ZC.REQ_ANSWER_MACRO_DETECTOR, ({ retryCount, timeout }) => {
                CaptchaAnswer.setData(retryCount, timeout / 1000);
                CaptchaAnswer.setError(retryCount);
            }),
            handle(ZC.CLOSE_MACRO_DETECTOR, ({ status }) => {
                CaptchaAnswer.end();
                if (status === ANSWERED_RIGHTLY) CaptchaAnswer.showSuccessMessage();
            }),
            handle(ZC.ACK_PREVIEW_MACRO_DETECTOR, (packet) => {
                if (packet.captchaFlag === GO_AHEAD) announce(packet);
            }),
            handle(ZC.PREVIEW_MACRO_DETECTOR_CAPTCHA, onPreviewPart),
            handle(ZC.ACK_PLAYER_AID_IN_RANGE, ({ AID }) => CaptchaSelector.setPlayers(AID)),
        ]);
    },
};
