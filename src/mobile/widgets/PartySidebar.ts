import { keepFromMap } from '../../controls/touch/keepFromMap';
import { listen } from '../../core/listen';
import { Session } from '../../core/state/Session';
import { companyRequests, LONGEST_NAME_BYTES } from '../../player/company/companyRequests';
import { isOnline, type PartyChange, type PartyMember, party } from '../../player/company/party';
import { loadInterfacePicture } from '../../ui/elements/interfacePictures';
import { createElement } from '../../ui/kit/createElement';
import { PartyFriends } from '../../windows/social/PartyFriends/PartyFriends';
import { RowList } from '../../windows/social/PartyFriends/RowList';
import { createDialogButton, createHudButton } from '../hud/createHudButton';
import { Hud } from '../hud/Hud';
import { HudServices } from '../hud/HudServices';
import { createLineIcon, getLineIconAddress } from '../kit/HudLineIcons';
import { installSheet } from '../kit/installSheet';
import { ServiceCommands } from '../kit/ServiceCommands';
import { setAttribute, setHidden } from '../kit/writeChanges';
import { makeSwipeSurface } from '../restyle/swipeScroll';
import styles from './PartySidebar.css?raw';

declare global {
    interface WindowEventMap {
        /** The event that is sent when the player's own microphone was turned on or off. */
        'hvl-voice-local-state': Event;
    }
}

/** The messages for the server's answer to the creation of a party, by its number. */
const CREATION_RESULTS = [
    'Party created.',
    'Party name unavailable. Use letters, numbers and spaces, or choose another name.',
    'You are already in a party.',
    'Party creation is unavailable on this map.',
];

function askName(title: string, fieldLabel: string, buttonLabel: string, use: (name: string) => void) {
    const field = createElement('input', { attributes: { maxlength: LONGEST_NAME_BYTES, autocomplete: 'off' } });
    const submit = createDialogButton(buttonLabel, 'party', () => {
        const name = field.value.trim();
        if (!name) return field.focus();
        use(name);
        Hud.closeDialog();
    });
    field.addEventListener('keydown', ({ key, isComposing }) => key === 'Enter' && !isComposing && submit.click());
    const label = createElement('label', { className: 'hvl-party-field', text: fieldLabel }, field);
    Hud.openDialog(title).append(label, submit);
    field.focus();
    return field;
}

function askPartyName(): void {
    const create = (name: string) => companyRequests.party.create(name, { ItemPickupRule: 0, ItemDivisionRule: 0 });
    askName('Create Party', 'Party name', 'Create Party', create).dataset.maxBytes = String(LONGEST_NAME_BYTES);
}

const askPlayerName = () =>
    askName('Invite player', 'Player name', 'Send invitation', (name) => companyRequests.party.invite(0, name));

const createAction = (label: string, action: () => void) => createHudButton({ label, icon: 'party', action });

function createJobIcon({ class_: job = 0, isDead }: PartyMember): HTMLElement {
    const icon = createElement('img', { attributes: { src: getLineIconAddress('party') } });
    const show = (address: string) => icon.setAttribute('src', address);
    loadInterfacePicture(`renewalparty/icon_jobs_${job}${isDead ? '_die' : ''}.bmp`, show);
    return icon;
}

function showLife(meter: HTMLMeterElement, { life }: PartyMember): void {
    meter.max = life?.hp_max || 1;
    meter.value = life?.hp ?? 0;
    // An empty bar would look like a dying member.
    meter.toggleAttribute('data-unknown', !life?.hp_max);
}

function createMicrophoneMark(): HTMLElement {
    const title = 'Members control their own microphone in party voice';
    return createElement('span', { className: 'hvl-party-mic', title }, createLineIcon('mic'));
}

/** Shows the party's members and their health at the left edge. Without a party it offers ways to get into one. */
export class PartySidebar {
    readonly element = createElement('aside', { className: 'hvl-party-sidebar', label: 'Party' });

    // The buttons are created once, so that a change of a member's health doesn't replace the one under the finger.
    private readonly toggle = createAction('Party', () => {
        this.isExpanded = Boolean(this.roster.hidden);
        this.showRoster();
    });
    private readonly roster = createElement('div', { className: 'hvl-party-roster' });
    private readonly list = createElement('div');
    private readonly rows = new RowList<PartyMember>(
        () => this.list,
        (member) => this.createRow(member),
    );
    private readonly create = createAction('Create Party', askPartyName);
    private readonly search = createAction('Search Party', () => Hud.command(ServiceCommands.partySearch));
    private readonly manage = createAction('Manage party', () => PartyFriends.getUI()?.onShortCut({ cmd: 'PARTY' }));
    private readonly invite = createAction('Invite player', askPlayerName);
    private readonly microphone = createHudButton({
        label: 'My microphone',
        icon: 'mic',
        action: () => HudServices.voice?.toggleParty(),
    });
    /** True once the player has opened the list, false once it was folded. Undefined before either. */
    private isExpanded: boolean | undefined;

    constructor() {
        installSheet(Hud.root, 'hvl-party-style', styles);
        this.search.classList.add('hvl-party-search');
        for (const button of [this.search, this.manage, this.invite]) button.querySelector('svg')?.remove();
        for (const button of [this.manage, this.invite]) button.classList.add('hvl-party-half');
        this.microphone.classList.add('hvl-party-mic');
        this.roster.append(this.list, this.create, this.search, this.manage, this.invite);
        this.element.append(this.toggle, this.roster);
        makeSwipeSurface(this.element, { allowButtons: true });
        Hud.element.append(keepFromMap(this.element));
        party.onChange((change) => this.follow(change));
        party.onLeave(() => HudServices.voice?.leaveParty());
        this.follow({ kind: 'party' });
        for (const member of party.members) this.follow({ kind: 'member', member });
        listen(window, 'resize', () => this.showRoster());
        listen(window, 'hvl-voice-local-state', () => this.showMicrophone());
        window.addEventListener('hvl-party-create-result', ({ detail }) => {
            if (CREATION_RESULTS[detail.result]) Hud.message(CREATION_RESULTS[detail.result]);
        });
    }

    private follow(change: PartyChange): void {
        if (change.kind === 'life') {
            const meter = this.rows.rowOf(change.member)?.querySelector('meter');
            if (meter) showLife(meter, change.member);
            return;
        }
        if (change.kind === 'member') this.rows.draw(change.member);
        else if (change.kind === 'gone') this.rows.remove(change.member);
        const isAlone = party.members.length === 0;
        setHidden(this.create, !isAlone);
        setHidden(this.search, !isAlone);
        setHidden(this.manage, isAlone);
        setHidden(this.invite, !party.isLed);
        this.showRoster();
        this.showMicrophone();
    }

    /**
     * Shows or folds the list. On an upright phone it lies beside the character, so it stays folded until there is a
     * party.
     */
    private showRoster(): void {
        const isExpanded = this.isExpanded ?? (party.exists || window.innerWidth > window.innerHeight);
        setHidden(this.roster, !isExpanded);
        setAttribute(this.toggle, 'aria-expanded', isExpanded);
    }

    private showMicrophone(): void {
        setAttribute(this.microphone, 'aria-pressed', HudServices.voice?.isOn() ?? false);
    }

    private createRow(member: PartyMember): HTMLElement {
        const name = member.characterName || 'Party member';
        const meter = createElement('meter', { label: `${name} HP`, attributes: { min: 0 } });
        showLife(meter, member);
        return createElement(
            'div',
            { className: isOnline(member) ? 'hvl-party-member' : 'hvl-party-member hvl-offline' },
            createJobIcon(member),
            createElement('b', { text: name }),
            meter,
            HudServices.voice && (member.AID === Session.AID ? this.microphone : createMicrophoneMark()),
        );
    }
}
