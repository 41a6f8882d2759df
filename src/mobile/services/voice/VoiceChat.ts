import { keepFromMap } from '../../../controls/touch/keepFromMap';
import { errorText } from '../../../core/errorText';
import { listen } from '../../../core/listen';
import { createButton, createElement } from '../../../ui/kit/createElement';
import { coverLastPress } from '../../../ui/window/coverLastPress';
import { closeByEscape } from '../../../ui/window/keyRouting';
import { placeOnTop } from '../../../ui/window/layers';
import { Hud } from '../../hud/Hud';
import type { HudVoice } from '../../hud/HudServices';
import { installSheet } from '../../kit/installSheet';
import { ServiceSettings } from '../ServiceSettings';
import type { VoiceApprover } from './createVoiceApprover';
import styles from './voiceFrame.css?raw';

const REQUEST_ID = /^[0-9a-f-]{36}$/;

type ToPage =
    | { readonly type: `hvl-voice-${'panel-visible' | 'panel-hidden' | 'select-party' | 'mute'}` }
    | { readonly type: 'hvl-voice-authorized'; readonly requestId: string; readonly error?: string };

interface VoicePage {
    /**
     * The frame's element, which always stays in its place on the page. A frame that is moved loads again, which would
     * end the call.
     */
    readonly host: HTMLElement;
    readonly frame: HTMLIFrameElement;
    readonly origin: string;
    /**
     * A button that closes the frame, shown until the frame's page has sent a message. The app can't see whether that
     * page is an error page, which would have no close button.
     */
    readonly closeButton: HTMLElement;
    /**
     * True once the page has loaded or sent a message. Before that the frame is blank, and no message is sent to it.
     */
    isThere: boolean;
}

/** Shows the voice service's page in a frame, and exchanges messages with it. */
export class VoiceChat implements HudVoice {
    private readonly approver: VoiceApprover;
    private page: VoicePage | undefined;
    private isForParty = false;
    private canTalk = false;
    private stopKeys: (() => void) | undefined;

    constructor(approver: VoiceApprover) {
        this.approver = approver;
        // A press inside the frame is only noticed because the app's page loses the focus.
        listen(window, 'blur', () => {
            if (this.page && document.activeElement === this.page.frame) placeOnTop(this.page.host);
        });
    }

    isOn(): boolean {
        return this.canTalk;
    }

    toggle(): void {
        if (this.canTalk) this.stop();
        else this.show();
    }

    openParty(): void {
        this.show();
        this.isForParty = this.page !== undefined;
        this.post({ type: 'hvl-voice-select-party' });
    }

    toggleParty(): void {
        if (this.canTalk) this.stop();
        else this.openParty();
    }

    leaveParty(): void {
        if (this.isForParty) this.stop();
    }

    stop(): void {
        if (!this.page) return;
        this.post({ type: 'hvl-voice-mute' });
        this.setFrameShown(false);
        this.page.host.remove();
        this.page = undefined;
        this.isForParty = false;
        this.setOn(false);
    }

    setOn(isOn: boolean): void {
        this.canTalk = isOn;
        window.dispatchEvent(new CustomEvent('hvl-voice-local-state', { detail: { active: isOn } }));
    }

    /** Handles messages to the app's window. Only those from the voice page count. */
    hear({ source, origin, data }: MessageEvent<Readonly<Record<string, unknown>> | null>): void {
        const { page } = this;
        if (!page || !source || source !== page.frame.contentWindow || origin !== page.origin) return;
        page.isThere = true;
        page.closeButton.remove();
        if (data?.type === 'hvl-voice-state') {
            this.setOn(data.canTalk === true);
        } else if (data?.type === 'hvl-voice-close') {
            this.close();
        } else if (data?.type === 'hvl-voice-authorize' && !page.frame.hidden) {
            this.authorize(data.requestId, data.code);
        }
    }

    /** Hides the frame. A call that has begun goes on. */
    private close(): void {
        this.post({ type: 'hvl-voice-panel-hidden' });
        if (this.canTalk) this.setFrameShown(false);
        else this.stop();
    }

    private authorize(requestId: unknown, code: unknown): void {
        if (typeof requestId !== 'string' || !REQUEST_ID.test(requestId)) return;
        const answer = { type: 'hvl-voice-authorized', requestId } as const;
        try {
            this.approver.approve(code);
            this.post(answer);
        } catch (error) {
            this.post({ ...answer, error: errorText(error) });
        }
    }

    private show(): void {
        const origin = ServiceSettings.voiceOrigin;
        if (this.page) {
            this.setFrameShown(true);
            this.post({ type: 'hvl-voice-panel-visible' });
        } else if (origin) {
            this.loadPage(origin);
        } else {
            Hud.message('Voice is not set up for this server.');
        }
    }

    private loadPage(origin: string): void {
        const frame = createElement('iframe', {
            className: 'mobile-voice-panel',
            title: 'Hearthvale Voice',
            attributes: { allow: `microphone ${origin}; autoplay`, src: `${origin}/voice/` },
        });
        const closeButton = createButton('×', () => this.stop(), {
            className: 'mobile-voice-close',
            label: 'Close Voice',
        });
        const host = createElement('div', { className: 'mobile-voice' }, frame, keepFromMap(closeButton));
        const page = { host, frame, origin, closeButton, isThere: false };
        frame.addEventListener('load', () => {
            page.isThere = true;
            this.post({ type: 'hvl-voice-panel-visible' });
            if (this.isForParty) this.post({ type: 'hvl-voice-select-party' });
        });
        this.page = page;
        installSheet(document, 'hvl-voice-frame-style', styles);
        document.body.append(host);
        this.setFrameShown(true);
    }

    private setFrameShown(isShown: boolean): void {
        if (!this.page) return;
        if (!isShown) coverLastPress(this.page.host);
        this.page.frame.hidden = !isShown;
        this.stopKeys?.();
        this.stopKeys = isShown ? closeByEscape(this.page.host, () => this.close()) : undefined;
        if (isShown) placeOnTop(this.page.host);
    }

    private post(message: ToPage): void {
        const { page } = this;
        if (page?.isThere) page.frame.contentWindow?.postMessage(message, page.origin);
    }
}
