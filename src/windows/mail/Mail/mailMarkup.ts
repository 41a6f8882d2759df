import { shorten } from '../../../core/text/formatText';
import { createElement } from '../../../ui/kit/createElement';
import { showPicture } from '../../../ui/kit/showPicture';
import { formatMailDate } from '../letterRules';
import { renderClassicButton, renderClassicTitleBar } from '../mailParts';

export interface ListedMail {
    readonly MailID: number;
    readonly HEADER: string;
    isOpen: number;
    readonly FromName: string;
    /** The time of deletion, in seconds since 1970. */
    readonly DeleteTime: number;
}

export const LINE_CHARACTERS = 50;
export const TEXT_CHARACTERS = 198;
/** The longest text, in bytes. The request has one byte for the length. */
export const TEXT_BYTES = 255;
const TITLE_BYTES = 39;
const SHOWN_CHARACTERS = { sender: 15, subject: 23 } as const;

/**
 * The markup of the window. Its item slot is at the left, because on a phone held sideways the inventory covers the
 * right edge.
 */
export const renderMail = (): string => `
    <div class="ui-window">
        ${renderClassicTitleBar('Mail List')}
        <div class="panel">
            <div class="views"><button class="to-inbox">Inbox</button><button class="to-compose">Write</button></div>
            <div class="view inbox">
                <div class="rows"></div>
                <div class="line pager" hidden>
                    <button class="previous" data-text="1053">Prev</button>
                    <span class="pages">1/1</span>
                    <button class="next" data-text="1054">Next</button>
                </div>
            </div>
            <div class="view compose" hidden>
                <label class="line"><ui-text msg="1099">To</ui-text>
                    <input class="to" type="text" maxlength="${LINE_CHARACTERS}" autocomplete="off" autocapitalize="off">
                </label>
                <label class="line"><ui-text msg="1100">Title</ui-text>
                    <input class="header" type="text" maxlength="${LINE_CHARACTERS}" data-max-bytes="${TITLE_BYTES}"
                        autocomplete="off">
                </label>
                <textarea class="letter" maxlength="${TEXT_CHARACTERS}" data-max-bytes="${TEXT_BYTES}"
                    aria-label="Text"></textarea>
                <div class="line">
                    <div class="attachments"></div>
                    ${renderClassicButton('enter-zeny', 'inputzeny', 'Zeny')}
                    ${renderClassicButton('confirm-zeny', 'setzeny', 'Set')}
                    <input class="zeny" type="text" inputmode="numeric" maxlength="9" value="0" aria-label="Zeny" readonly>
                </div>
                <div class="line actions">
                    ${renderClassicButton('send', 'send', 'Send')}
                    ${renderClassicButton('cancel', 'cancel2', 'Cancel')}
                </div>
            </div>
        </div>
    </div>`;

function createLink(kind: keyof typeof SHOWN_CHARACTERS, text: string, onClick: () => void): HTMLElement {
    const link = createElement('a', kind, shorten(text, SHOWN_CHARACTERS[kind]));
    link.dataset.whole = text;
    link.addEventListener('click', onClick);
    return link;
}

export function createMailRow(mail: ListedMail, onTitle: () => void, onSender: () => void): HTMLElement {
    const envelope = createElement('span', 'picture');
    if (!mail.isOpen) showPicture(envelope, 'basic_interface/envelop.bmp');
    const texts = createElement('div', 'texts');
    texts.append(
        createLink('sender', mail.FromName, onSender),
        createElement('span', 'date', formatMailDate(mail.DeleteTime)),
        createLink('subject', mail.HEADER, onTitle),
    );
    const row = createElement('div', 'row');
    row.append(envelope, texts);
    return row;
}
