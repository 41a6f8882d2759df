import { MobileUI } from '../../../controls/touch/MobileUI/MobileUI';
import { errorText } from '../../../core/errorText';
import { createButton, createElement } from '../../../ui/kit/createElement';
import { Hud } from '../../hud/Hud';
import type { HudVoice } from '../../hud/HudServices';
import { keepFromMap } from '../../kit/keepFromMap';
import { ServiceSettings } from '../ServiceSettings';
import type { VoiceApprover } from './createVoiceApprover';

const REQUEST_ID = /^[0-9a-f-]{36}$/;

type ToPage =
    | { readonly type: `hvl-voice-${'panel-visible' | 'panel-hidden' | 'select-party' | 'mute'}` }
    | { readonly type: 'hvl-voice-authorized'; readonly requestId: string; readonly error?: string };

interface VoicePage {
    readonly frame: HTMLIFrameElement;
    readonly origin: string;
    /** The way out until the page has spoken: a frame tells nobody that it holds an error page, which can't close it. */
    readonly closeButton: HTMLElement;
    /** Until the page has loaded or spoken, the frame holds a blank one that no message is meant for. */
    isThere: boolean;
}

/** The voice service's page in a frame over the HUD, and the messages to and from it. */
export class VoiceChat implements HudVoice {
    private readonly approver: VoiceApprover;
    private page: VoicePage | undefined;
    private isForParty = false;
    private canTalk = false;
    /** Ends the frame's place above the windows. */
    private endLift: (() => void) | undefined;

    constructor(approver: VoiceApprover) {
        this.approver = approver;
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
        this.page.frame.remove();
        this.page.closeButton.remove();
        this.page = undefined;
        this.setFrameShown(false);
        this.isForParty = false;
        this.setOn(false);
    }

    setOn(isOn: boolean): void {
        this.canTalk = isOn;
        window.dispatchEvent(new CustomEvent('hvl-voice-local-state', { detail: { active: isOn } }));
    }

    /** For every message to the app's window; only the page's own count. */
    hear({ source, origin, data }: MessageEvent<Readonly<Record<string, unknown>> | null>): void {
        const { page } = this;
        if (!page || !source || source !== page.frame.contentWindow || origin !== page.origin) return;
        page.isThere = true;
        page.closeButton.remove();
        if (data?.type === 'hvl-voice-state') {
            this.setOn(data.canTalk === true);
        } else if (data?.type === 'hvl-voice-close') {
            this.post({ type: 'hvl-voice-panel-hidden' });
            if (this.canTalk) this.setFrameShown(false);
            else this.stop();
        } else if (data?.type === 'hvl-voice-authorize' && !page.frame.hidden) {
            this.authorize(data.requestId, data.code);
        }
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
        const page = { frame, origin, closeButton, isThere: false };
        frame.addEventListener('load', () => {
            page.isThere = true;
            this.post({ type: 'hvl-voice-panel-visible' });
            if (this.isForParty) this.post({ type: 'hvl-voice-select-party' });
        });
        this.page = page;
        Hud.element.append(frame, keepFromMap(closeButton));
        this.setFrameShown(true);
    }

    private setFrameShown(isShown: boolean): void {
        if (this.page) this.page.frame.hidden = !isShown;
        this.endLift?.();
        this.endLift = isShown ? MobileUI.lift() : undefined;
    }

    private post(message: ToPage): void {
        const { page } = this;
        if (page?.isThere) page.frame.contentWindow?.postMessage(message, page.origin);
    }
}
