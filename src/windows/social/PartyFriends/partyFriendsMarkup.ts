const MAX_FRIENDS = { classic: 40, renewed: 127 } as const;

const text = (id: number, fallback: string, classes = '') =>
    `<ui-text class="${classes}" msg="${id}">${fallback}</ui-text>`;

const button = (classes: string, picture: string, hint = '') =>
    `<ui-button class="${classes}" picture="basic_interface/mesbtn_${picture}"><span class="hint">${hint}</span></ui-button>`;

const tab = (name: string, label: string) =>
    `<button class="switchtab" data-tab="${name}"><span class="radio"></span>${label}</button>`;

const COUNTER = `<span class="party member-count-container">${text(3231, 'Cap')}
    <span class="count-box" data-background="renewalparty/bg_partymember.bmp"><span class="inner-count">0/12</span></span>
</span>`;

function createButtons(isRenewed: boolean): string {
    const shownOn = isRenewed ? 'friend' : '';
    return [
        button(`${shownOn} mail`, '01', text(98, 'Send Message')),
        button(`${shownOn} privatemessage`, '02', text(99, '1:1 Chat')),
        isRenewed
            ? button('party agency', 'partymaster_01', text(3504, "Adventurer's Agency"))
            : button('unknown', '03'),
        button('info', '04', text(101, 'Party Setup', 'party') + text(355, 'Friend Setup', 'friend')),
        button(`${shownOn} remove`, '05', text(97, 'Expel from party', 'party') + text(351, 'Delete', 'friend')),
        button('lock on', '06', text(1626, 'Activate lock function')),
        button('lock off', '07', text(1627, 'Deactivate lock function')),
        button('party create', '08', text(2054, 'Create Party')),
        button('party add', '010', text(2056, 'Party Invitation')),
        button('party leave', '09', text(96, 'Leave Party')),
        isRenewed ? button('party sort', '011', text(3983, 'Sort Mini Party Window')) : '',
    ].join('');
}

/** The window's markup. Elements with the class `party` or `friend` are shown only on that tab. */
export function partyFriendsMarkup(isRenewed: boolean): string {
    const maxFriends = isRenewed ? MAX_FRIENDS.renewed : MAX_FRIENDS.classic;
    return `<div id="PartyFriends" class="ui-window">
        <ui-titlebar>
            <span class="text party">${text(103, 'Party')} <span class="partyname"></span></span>
            <span class="text friend">${text(102, 'Friends')}
                (<span class="friendcount">0</span>/<span class="friendmax">${maxFriends}</span>)</span>
        </ui-titlebar>
        <div class="content ui-scroll">
            <div class="party ${isRenewed ? 'info-v2' : 'classic'}"></div>
            <div class="friend"></div>
        </div>
        <div class="navigation" data-background="basic_interface/mesbtn_mid.bmp">${createButtons(isRenewed)}</div>
        <ui-footer bg="basic_interface/btnbar_mid.bmp">
            ${tab('friend', text(102, 'Friends'))}${tab('party', text(103, 'Party'))}
            ${isRenewed ? COUNTER : ''}
            <ui-grip class="resize"></ui-grip>
        </ui-footer>
    </div>`;
}
