/*
 * Registers a picture with its answer in two steps. Choosing a file compresses it into
 * `imageData`, and `confirm` asks the server with the compressed size and the answer. Later
 * `uploadParts` sends the bytes under the key it is given, and `uploadSuccess` or `uploadError`
 * ends the wait that `confirm` began. `imageData` is undefined while a file is being compressed
 * and after a failure, which keeps `confirm` from asking too early.
 */
import { zlibSync } from 'fflate';
import { errorText } from '../../../core/errorText';
import { fillPlaceholders } from '../../../core/text/formatText';
import { getMessage } from '../../../db/lookups/messages';
import { AwaitedAnswer } from '../../../network/AwaitedAnswer';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { UIManager } from '../../../ui/window/UIManager';
import markup from './CaptchaUpload.html?raw';
import { CaptchaWindow } from './CaptchaWindow';

const { CZ } = PACKET;
const MSG = { NO_ANSWER: 2872, CONFIRM: 2873, NO_IMAGE: 2874, FINISHED: 2880, REFUSED: 2881 } as const;
const PART_BYTES = 1024;
const MAX_ANSWER_LENGTH = 16;
/** The packet has 16 bits for the picture's size. */
const MAX_IMAGE_BYTES = 0xff_ff;

class CaptchaUploadWindow extends CaptchaWindow {
    /** The compressed picture. */
    imageData: Uint8Array | undefined;
    answer: string | undefined;

    private file: File | undefined;
    private readonly upload = new AwaitedAnswer(() => this.queryAll('.ok'));

    override render(): string {
        return markup;
    }

    override init(): void {
        const picker = this.query<HTMLInputElement>('.file');
        this.onClick('.browse', () => picker.click());
        picker.addEventListener('change', () => {
            const file = picker.files?.[0];
            // The browser reports only a change of the chosen file. Without this reset, the player could not choose the
            // same file again after editing it.
            picker.value = '';
            // The promise can be dropped because `compress` reports its own failures in a message
            // box.
            if (file) void this.compress(file);
        });
        this.query('.answer').addEventListener('change', () => this.commitAnswer());
        this.onClick('.ok', () => this.confirm());
    }

    override onRemove(): void {
        // This also makes a compression that is still running discard its result, since its file
        // is no longer the current one.
        this.setFile(undefined);
        this.query<HTMLInputElement>('.answer').value = '';
        this.answer = undefined;
    }

    uploadError(): void {
        this.upload.settle();
        this.tell(MSG.REFUSED);
    }

    uploadSuccess(): void {
        this.upload.settle();
        this.tell(MSG.FINISHED);
    }

    requestUploadCaptcha(imageSize: number, answer: string): void {
        sendRequest(CZ.REQ_UPLOAD_MACRO_DETECTOR, { imageSize, answer });
    }

    uploadCaptcha(captchaKey: string, imageData: Uint8Array): void {
        sendRequest(CZ.UPLOAD_MACRO_DETECTOR_CAPTCHA, { captchaKey, imageData });
    }

    /** Sends the picture in parts. Called when the server is ready for it. */
    uploadParts(captchaKey: string): void {
        const { imageData } = this;
        if (!imageData) return;
        // For 2500 bytes the parts have 1024, 1024 and 452 bytes: `subarray` stops at the end of
        // the data by itself. The parts go out in order.
        for (let offset = 0; offset < imageData.length; offset += PART_BYTES) {
            this.uploadCaptcha(captchaKey, imageData.subarray(offset, offset + PART_BYTES));
        }
    }

    async compressImage(file: File): Promise<Uint8Array> {
        return zlibSync(new Uint8Array(await file.arrayBuffer()));
    }

    private setFile(file: File | undefined): void {
        this.file = file;
        // The old bytes go at once, so the previous picture cannot be sent under the new file's
        // name while compression runs.
        this.imageData = undefined;
        this.query<HTMLInputElement>('.filename').value = file?.name ?? '';
        this.setPicture(file);
    }

    private async compress(file: File): Promise<void> {
        this.setFile(file);
        try {
            const bytes = await this.compressImage(file);
            // The limit holds for the compressed size, so it can be checked only now: 65535 bytes
            // pass, and 65536 throw into the `catch` below.
            if (bytes.length > MAX_IMAGE_BYTES) {
                throw new RangeError(`Compressed it has ${bytes.length} bytes, and ${MAX_IMAGE_BYTES} are the most.`);
            }
            // Another file may have been chosen during the wait, or the window removed. Only the
            // result for the current file is kept.
            if (this.file === file) this.imageData = bytes;
        } catch (error) {
            // A late failure of an earlier file must not clear the newer one or report an error
            // about it.
            if (this.file !== file) return;
            this.setFile(undefined);
            this.tell(`This picture cannot be sent. ${errorText(error)}`);
        }
    }

    private commitAnswer(): void {
        const field = this.query<HTMLInputElement>('.answer');
        // The shortened text is written back, so the player sees exactly what will be sent.
        field.value = field.value.slice(0, MAX_ANSWER_LENGTH);
        this.answer = field.value;
    }

    private confirm(): void {
        // While a request is unanswered, further clicks open no second prompt.
        if (this.upload.isWaiting) return;
        // After a tap on the button, the answer's field may still have the keyboard, and its text is not taken yet.
        this.commitAnswer();
        const { answer, imageData } = this;
        if (!answer || !imageData) {
            // When both are missing, the missing answer is reported first.
            this.tell(answer ? MSG.NO_IMAGE : MSG.NO_ANSWER);
            return;
        }
        UIManager.showPromptBox(fillPlaceholders(getMessage(MSG.CONFIRM), answer), 'ok', 'cancel', () => {
            // The picture may change while the prompt is open. The announced size would then
            // differ from that of the bytes `uploadParts` sends, so nothing is asked. Comparing
            // the arrays by identity is enough, as each compression makes a new one.
            if (this.imageData !== imageData) return;
            this.upload.ask(() => this.requestUploadCaptcha(imageData.length, answer));
        });
    }
}

/** The window in which a game master registers a captcha: a picture and its answer. */
export const CaptchaUpload = UIManager.addComponent(new CaptchaUploadWindow('CaptchaUpload'));
