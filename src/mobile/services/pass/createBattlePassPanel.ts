/*
 * Builds the dialog for the monthly pass, with a header, a body of progress and rewards, a footer
 * of messages and actions, and the VIP box on top. The elements are created once per opening, and
 * a single `draw` then updates them from two sources, the `BattlePass` and the snapshot of the
 * `VipPurchase`. Both notify the panel of changes, and button presses go back to them as method
 * calls. Nothing is stored in the panel itself except the last payment message.
 */
import { createButton, createElement } from '../../../ui/kit/createElement';
import { Hud } from '../../hud/Hud';
import { installSheet } from '../../kit/installSheet';
import { ServiceCommands } from '../../kit/ServiceCommands';
import { setAttribute, setHidden, setText } from '../../kit/writeChanges';
import type { BattlePass } from './BattlePass';
import styles from './battlePass.css?raw';
import { createLevelStrip } from './createLevelStrip';
import { createVipBox } from './createVipBox';
import { isAmong, type VipPurchase, WAITING_PHASES } from './createVipPurchase';
import { describeProgress, type PassState } from './passState';

const MINUTES_AN_HOUR = 60;

interface BattlePassPanel {
    /** Opens the panel. Its "Back" button closes it and then runs `onBack`. */
    open(options?: { readonly onBack?: () => void }): void;
}

/**
 * While `Hud.blocked()` is true, a press does nothing. The id also serves as a class, and `trim`
 * removes the space that is left when there is none.
 */
const createAction = (text: string, action: () => void, id?: string) =>
    createButton(text, () => Hud.blocked() || action(), { id, className: `hvl-bp-action ${id ?? ''}`.trim() });

const describeSources = ({ mult, minutes, kills, mvp, quests, pvp }: PassState) =>
    'Earn Battle Pass EXP from daily sign-in, active play, monster hunts, MVPs, quests and eligible PvP kills. ' +
    `Current event: ${mult}× EXP. Today: ${Math.floor(minutes / MINUTES_AN_HOUR)} active hours, ${kills} monsters, ` +
    `${mvp} base MVP EXP, ${quests} base quest EXP and ${pvp} PvP kills.`;

function createHeader(sourcesButton: HTMLElement): HTMLElement {
    const benefits = createAction('Benefits', () => {
        Hud.closeDialog();
        Hud.command(ServiceCommands.vipBenefits);
    });
    return createElement(
        'header',
        { className: 'hvl-bp-header' },
        createElement('h2', { text: 'VIP & Monthly Pass' }),
        createElement('div', { className: 'hvl-bp-tools' }, benefits, sourcesButton),
        createButton('×', Hud.closeDialog, { className: 'hvl-bp-close', label: 'Close Battle Pass' }),
    );
}

function createSummary() {
    const [level, line, bar] = [createElement('strong'), createElement('span'), createElement('progress')];
    const element = createElement('div', { className: 'hvl-bp-summary' }, level, line, bar);

    function draw(state: PassState): void {
        const { season, days, premium } = state;
        const { value, total, text } = describeProgress(state);
        setText(level, `Lv. ${state.level}`);
        // Puts a hyphen after the fourth character of the season.
        setText(line, `${season.slice(0, 4)}-${season.slice(4)} · ${days}d · ${text}${premium ? ' · VIP' : ''}`);
        element.title = premium ? 'Premium track active · included with VIP' : 'VIP includes Premium Battle Pass';
        Object.assign(bar, { max: total, value, ariaLabel: text });
    }
    return { element, draw };
}

function createBody(pass: BattlePass, purchase: VipPurchase) {
    // In this phase the pass is paid for but not yet in effect, so the same button must activate
    // it instead of starting another purchase.
    const isPaid = () => purchase.snapshot().phase === 'activation';
    const summary = createSummary();
    const buy = createAction('', () => (isPaid() ? purchase.activate() : purchase.check()), 'hvl-buy-vip');
    const sources = createElement('p', { className: 'hvl-bp-tasks', hidden: true });
    const heads = ['Level', 'Free Pass', ''].map((text) => createElement('strong', { text }));
    // The details of a tapped card become the notice of the pass. That emits a change, and the
    // redraw shows them in the footer.
    const strip = createLevelStrip((details) => pass.setNotice(details));
    const tracks = createElement('div', { className: 'hvl-bp-tracks' }, ...heads);
    const element = createElement(
        'div',
        { className: 'hvl-bp-body' },
        createElement('div', { className: 'hvl-bp-top' }, summary.element, buy),
        sources,
        createElement('div', { className: 'hvl-bp-layout' }, tracks, strip.element),
    );

    function draw(): void {
        const { state, rows } = pass;
        const { phase, active } = purchase.snapshot();
        // Both parts are needed, and they arrive in separate replies. Until then the whole body is
        // hidden and nothing below may read them.
        setHidden(element, !state || !rows);
        if (!state || !rows) return;
        summary.draw(state);
        setHidden(buy, active === true);
        setText(buy, isPaid() ? 'Activate VIP Pass' : 'Buy VIP Pass');
        // `active` has three values. True hides the button, false offers it, and undefined means
        // that the answer is still unknown, so the button is shown but disabled to prevent buying
        // VIP twice. It is also disabled while a step of the purchase waits.
        buy.disabled = active === undefined || isAmong(phase, WAITING_PHASES);
        setText(sources, describeSources(state));
        setText(heads[2], state.premium ? 'VIP Pass' : 'VIP Pass · Locked');
        strip.draw(state, rows);
    }
    return { element, sources, draw };
}

function createFooter(pass: BattlePass, purchase: VipPurchase, goBack: () => void) {
    const notice = createElement('p', { className: 'hvl-bp-notice', role: 'status' });
    // Asks both sources again, since either may be the one whose answer got lost. The button is
    // visible only while the panel is loading.
    const retry = createAction('Retry', () => {
        pass.refresh();
        purchase.refresh();
    });
    const claim = createAction('', () => pass.claim(), 'hvl-bp-claim-all');
    const back = createAction('Back', goBack, 'hvl-bp-back');
    const element = createElement('footer', { className: 'hvl-bp-footer' }, notice, back, retry, claim);

    function draw(isLoading: boolean): void {
        const ready = `${pass.readyCount} reward(s) ready · delivered to your mailbox`;
        const progress = pass.isLoaded ? ready : 'Refreshing server progress…';
        // One line serves four kinds of text, and the first that applies wins: loading, the notice
        // of the pass, the message of the purchase, then the number of ready rewards. A notice
        // therefore hides a payment message until it is cleared.
        setText(
            notice,
            isLoading ? 'Loading your Battle Pass…' : pass.notice || purchase.snapshot().message || progress,
        );
        setHidden(retry, !isLoading);
        setHidden(claim, isLoading);
        setText(claim, pass.isClaiming ? 'Claiming…' : 'Claim All');
        claim.disabled = !pass.canClaim;
    }
    return { element, draw };
}

function openPanel(pass: BattlePass, purchase: VipPurchase, onBack?: () => void): void {
    installSheet(Hud.root, 'hvl-battle-pass-style', styles);
    const body = createBody(pass, purchase);
    // The dialog is closed before `onBack` runs, because `onBack` may open another one, which
    // would otherwise be closed instead.
    const footer = createFooter(pass, purchase, () => {
        Hud.closeDialog();
        onBack?.();
    });
    const box = createVipBox(purchase);
    const sourcesButton = createAction('EXP sources', () => {
        // `toggleAttribute` returns true when the text has just become hidden, so the negation
        // gives the expanded state.
        setAttribute(sourcesButton, 'aria-expanded', !body.sources.toggleAttribute('hidden'));
    });
    const parts = [createHeader(sourcesButton), body.element, footer.element];
    const draw = () => {
        // Saved data from an earlier opening counts as loaded, so the panel can show it at once
        // while new data is on its way.
        const isLoading = !pass.state || !pass.rows;
        setHidden(sourcesButton, isLoading);
        body.draw();
        footer.draw(isLoading);
        box.draw();
        // Must follow `box.draw()`, which decides whether the box is visible. While it is, the
        // parts behind it can't be tapped or focused.
        for (const part of parts) part.inert = !box.element.hidden;
    };
    // Read before subscribing, so that a message left from earlier isn't taken for a new one.
    let { message } = purchase.snapshot();
    const panel = Hud.openDialog('VIP & Battle Pass');
    panel.classList.add('hvl-battle-pass');
    panel.replaceChildren(...parts, box.element);
    // Each branch of the purchase listener below leads to a redraw: clearing the notice emits a
    // change of the pass, which calls `draw` through this subscription.
    Hud.dialogs.whileOpen.add(pass.onChange(draw));
    Hud.dialogs.whileOpen.add(
        purchase.subscribe((snapshot) => {
            // A new message about a payment replaces the details of the last tapped card, which would hide it.
            if (snapshot.message === message) draw();
            else pass.setNotice('');
            message = snapshot.message;
        }),
    );
    // Comes after the subscriptions, because `open` emits a change at once and so causes the first
    // drawing.
    pass.open();
    purchase.refresh();
}

/** The panel of the monthly pass, in which VIP is bought too. */
export const createBattlePassPanel = (pass: BattlePass, purchase: VipPurchase): BattlePassPanel => ({
    open: ({ onBack } = {}) => openPanel(pass, purchase, onBack),
});
