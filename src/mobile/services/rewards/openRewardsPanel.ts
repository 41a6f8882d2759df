/*
 * Shows the rewards in one dialog with tabs. `openRewardsPanel` asks for a fresh status and builds
 * the panel, which shows what `Rewards` already knows until the reply comes. Each status event
 * then runs `showStatus`, which updates the calendar, the balance and the claim button in place,
 * whichever tab is chosen. Battle Pass is the exception among the tabs: it leaves this dialog for
 * one of its own.
 */
import { createButton, createElement, type ElementOptions } from '../../../ui/kit/createElement';
import { Hud } from '../../hud/Hud';
import { setAttribute, setText } from '../../kit/writeChanges';
import { makeSwipeSurface } from '../../restyle/swipeScroll';
import { openItemShop } from '../shop/openItemShop';
import { TokenServices } from '../TokenServices';
import { CalendarView } from './CalendarView';
import { canClaim } from './dailyCalendar';
import { Rewards } from './Rewards';

const TABS = ['Daily Sign-In', 'Battle Pass', 'Credits', 'Review', 'Redeem'] as const;
type Tab = (typeof TABS)[number];

/**
 * Equals the longest code that `Rewards.redeem` accepts, so the field can't hold more than the
 * check allows.
 */
const MAX_CODE_LENGTH = 32;
const CREDITS_TEXT =
    'Browse the current Item Shop. Prices are in Hearthvale Tokens; reward Credits are a separate balance.';
const REVIEW_TEXT = 'Reviews on a server-review site will open here once the app’s review link is ready.';
const REDEEM_TEXT = 'Enter a code announced in game. No public codes have been released yet.';

const createLine = (text: string) => createElement('p', { text });
/**
 * A press does nothing while the HUD is blocked. The check is made at the press, not when the
 * button is built.
 */
const createAction = (label: string, action: () => void, options?: ElementOptions) =>
    createButton(label, () => Hud.blocked() || action(), options);

function createReviewTab(): HTMLElement[] {
    const button = createElement('button', { text: 'Review — Coming soon', attributes: { disabled: '' } });
    return [createLine(REVIEW_TEXT), button];
}

function createRedeemTab(): HTMLElement[] {
    const field = createElement('input', {
        label: 'Redeem code',
        attributes: { placeholder: 'Enter redeem code', maxlength: MAX_CODE_LENGTH, autocomplete: 'off' },
    });
    const result = createElement('p', { id: 'hvl-redeem-result', role: 'status' });
    // Tied to the open dialog, because the note is written into an element that belongs to this
    // dialog alone.
    Hud.dialogs.whileOpen.add(Rewards.onRedeemNote((text) => setText(result, text)));
    return [createLine(REDEEM_TEXT), field, result, createAction('Redeem code', () => Rewards.redeem(field.value))];
}

/**
 * The Rewards panel. Each tab is built only once, so that a reply from the server disturbs neither typing nor
 * scrolling.
 */
class RewardsPanel {
    /**
     * The fields are set up from top to bottom, so making a `RewardsPanel` already opens the
     * dialog. The order matters further down as well: `footer` needs `claim`, and `pages` needs
     * `balance`.
     */
    private readonly panel = Hud.openDialog('Rewards');
    private readonly tabs = TABS.map((tab) => createAction(tab, () => this.choose(tab)));
    private readonly content = createElement('div', { className: 'hvl-rewards-content' });
    private readonly calendar = new CalendarView();
    private readonly balance = createElement('strong');
    private readonly claim: HTMLButtonElement = createAction(
        'Claim Rewards',
        () => {
            // A claim sends no status event at its start, so the button is updated by hand.
            // `isClaiming` is true by then if the command was sent, which disables the button.
            Rewards.claim();
            this.showStatus();
        },
        { id: 'hvl-daily-claim-all' },
    );
    private readonly footer = createElement(
        'footer',
        { className: 'hvl-rewards-footer' },
        createElement('span', { text: 'Swipe left / right for more days' }),
        this.claim,
    );
    /**
     * The elements are kept here while another tab is shown, so a half-typed code is still there
     * when the player returns to its tab.
     */
    private readonly pages = {
        Credits: [this.balance, createLine(CREDITS_TEXT), createAction('Item Shop', () => openItemShop())],
        Review: createReviewTab(),
        Redeem: createRedeemTab(),
    };

    open(): void {
        const nav = createElement('nav', {}, ...this.tabs);
        makeSwipeSurface(nav, { axis: 'auto', allowButtons: true });
        makeSwipeSurface(this.content, { allowButtons: true });
        this.panel.classList.add('hvl-rewards-panel');
        this.panel.append(createElement('div', { className: 'hvl-rewards-layout' }, nav, this.content), this.footer);
        // Added before the first tab is chosen, so a status that comes from then on is shown.
        Hud.dialogs.whileOpen.add(Rewards.onStatus(() => this.showStatus()));
        this.choose('Daily Sign-In');
    }

    private choose(tab: Tab): void {
        // The pass gets `openRewardsPanel` as its way back, which builds a new panel, since this
        // one is closed for good.
        if (tab === 'Battle Pass') {
            Hud.closeDialog();
            TokenServices.battlePass.open({ onBack: openRewardsPanel });
            return;
        }
        const isDaily = tab === 'Daily Sign-In';
        this.panel.dataset.rewardsTab = tab;
        for (const [at, button] of this.tabs.entries()) setAttribute(button, 'aria-pressed', TABS[at] === tab);
        this.footer.hidden = !isDaily;
        this.content.classList.toggle('hvl-daily-content', isDaily);
        // Takes the old tab's elements off the page without destroying them. The calendar isn't
        // among the pages, as it adds itself through `appendTo`.
        this.content.replaceChildren(...(isDaily ? [] : this.pages[tab]));
        if (isDaily) this.calendar.appendTo(this.content);
        this.showStatus();
    }

    /**
     * Must cope with an unknown status: the balance then shows a waiting text, and the claim
     * button is disabled.
     */
    private showStatus(): void {
        const { status } = Rewards;
        const { claim } = this;
        this.calendar.show(status);
        const balance = status && `Balance: ${status.credits.toLocaleString()} Credits`;
        setText(this.balance, balance ?? 'Checking your Credits balance…');
        claim.disabled = Rewards.isClaiming || !canClaim(status);
        // An unknown status isn't taken for a finished day, so the button keeps its usual title.
        // For a VIP, `canClaim` stays true, so this text doesn't appear either.
        const isDone = status && !canClaim(status);
        claim.title = isDone ? 'Today’s rewards are already claimed.' : 'Claim all eligible daily and VIP rewards.';
    }
}

/** Opens the panel with the daily calendar, the credits and the redeem codes. */
export function openRewardsPanel(): void {
    Rewards.requestStatus();
    new RewardsPanel().open();
}
