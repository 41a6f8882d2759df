import { shorten } from '../../../core/text/formatText';
import { createElement } from '../../../ui/kit/createElement';
import { showPicture } from '../../../ui/kit/showPicture';
import { renderWodexButton, WODEX_FOLDER } from '../mailParts';

export interface WodexMail {
    /** The kind of mail, 0 to 2. */
    readonly openType: number;
    readonly MailID: number;
    readonly Isread: number;
    /** What the mail carries: 2 for zeny, 4 for items, 6 for both. */
    readonly type: number;
    readonly SenderName: string;
    /** The seconds until the mail expires. */
    readonly expireDateTime: number;
    readonly title: string;
    /** True when the server has deleted the mail. It stays in the list until the server sends a new list. */
    readonly isDeleted?: boolean;
}

const ATTACHMENT_ICONS: Readonly<Partial<Record<number, string>>> = {
    2: 'icon_zeny',
    4: 'icon_item',
    6: 'icon_zeny_n_item',
    12: 'icon_zeny_n_item',
};
const SHOWN_CHARACTERS = 18;
const SECONDS_A_DAY = 86_400;

const renderAllButton = (className: string, message: number, label: string) =>
    `<ui-button class="all ${className}" bg="navigation_interface3/btn_normal.bmp"
        hover="navigation_interface3/btn_over.bmp" down="navigation_interface3/btn_press.bmp"
        ><ui-text msg="${message}">${label}</ui-text></ui-button>`;

export const renderWodex = (): string => `
    <div class="ui-window" data-background="${WODEX_FOLDER}bg_wodex_list.bmp">
        <ui-titlebar buttons="close">Mailbox</ui-titlebar>
        <div class="line">
            ${renderWodexButton('refresh', 'refresh', 'Refresh')}
            ${renderWodexButton('write', 'write', 'Write')}
        </div>
        <div class="line">
            <span class="choice"><span></span> <ui-text msg="3192">Title</ui-text></span>
            <span class="choice"><span></span> <ui-text msg="3193">Sender</ui-text></span>
            <input class="search-text" type="text" autocomplete="off" aria-label="Search">
            ${renderWodexButton('search', 'search', 'Find')}
        </div>
        <div class="ui-tabs">
            <button data-text="3546">Notices</button>
            <button data-text="3547">Mail</button>
            <button data-text="3548">Returned</button>
            <button data-text="3549">Found</button>
        </div>
        <div class="rows"></div>
        <div class="line actions">
            ${renderAllButton('delete-all', 3589, 'Delete all')}
            ${renderAllButton('retrieve-all', 3592, 'Take all')}
            <span class="ui-spacer"></span>
            ${renderWodexButton('previous', 'prev', '&lt;')}
            ${renderWodexButton('next', 'next', '&gt;')}
        </div>
    </div>`;

const PICTURES: Readonly<Record<string, (mail: WodexMail) => string | undefined>> = {
    tick: () => 'checkbox_off',
    state: ({ Isread }) => (Isread ? 'icon_status_mail_read' : 'icon_status_mail_received'),
    carried: ({ type }) => ATTACHMENT_ICONS[type],
};

/** Shows in a mail's row whether the mail was read and what it still carries. */
export function showWodexPictures(row: HTMLElement, mail: WodexMail): void {
    for (const [kind, findName] of Object.entries(PICTURES)) {
        const name = findName(mail);
        const picture = row.querySelector<HTMLElement>(`.${kind}`);
        if (picture) showPicture(picture, name && `${WODEX_FOLDER}${name}.bmp`);
    }
}

export function createWodexRow(mail: WodexMail, onTitle: () => void, onSender: () => void): HTMLElement {
    const title = createElement('a', 'subject', shorten(mail.title, SHOWN_CHARACTERS));
    const sender = createElement('a', 'sender', shorten(mail.SenderName, SHOWN_CHARACTERS));
    title.addEventListener('click', onTitle);
    sender.addEventListener('click', onSender);
    const texts = createElement('div', 'texts');
    texts.append(title, sender);
    const row = createElement('div', 'row');
    row.dataset.id = String(mail.MailID);
    row.append(
        createElement('span', 'picture tick'),
        createElement('span', 'picture state'),
        texts,
        createElement('span', 'picture carried'),
        createElement('span', 'days', `${Math.trunc(mail.expireDateTime / SECONDS_A_DAY)} days`),
    );
    showWodexPictures(row, mail);
    return row;
}
