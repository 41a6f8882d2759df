import { MobileUIPreferences } from '../../../preferences/MobileUIPreferences';
import { coverLastPress } from '../../../ui/window/coverLastPress';
import { SlashCommands } from '../../../windows/chat/commands/SlashCommands';
import { writeGuide } from './applyMobileTexts';
import { bindTapAndHold } from './bindTapAndHold';
import { getMobileText } from './MobileTexts';
import { MobileUI } from './MobileUI';

/** Events that are kept inside the guide, since the map and the overlay would react to them. */
const POINTER_EVENTS = ['touchstart', 'touchmove', 'touchend', 'touchcancel', 'mousedown', 'mouseup', 'click'];

let wasOpened = false;
let endLift: (() => void) | undefined;

/** Opens the guide. If the overlay is hidden, only the guide is shown. */
export function openGuide(): void {
    const root = MobileUI.getRoot();
    if (!MobileUI.ui || !root) return;
    writeGuide(root);
    if (!MobileUI.ui.is(':visible')) {
        MobileUI.ui.show();
        MobileUI.query('#MobileUI').classList.add('guideOnly');
    }
    MobileUI.query<HTMLInputElement>('#guideNeverShow').checked = MobileUIPreferences.guideNeverShow;
    MobileUI.query('#guideWindow').classList.remove('disabled');
    MobileUI.query('#guideBody').scrollTop = 0;
    wasOpened = true;
    endLift ??= MobileUI.lift(closeGuide);
}

export function closeGuide(): void {
    const guide = MobileUI.query('#guideWindow');
    coverLastPress(guide);
    guide.classList.add('disabled');
    endLift?.();
    endLift = undefined;
    const { classList } = MobileUI.query('#MobileUI');
    if (!classList.contains('guideOnly')) return;
    classList.remove('guideOnly');
    MobileUI.ui?.hide();
}

/** Opens the guide once after each start of the app, unless the player has turned that off. True when it has opened. */
export function openGuideOnce(): boolean {
    if (wasOpened || MobileUIPreferences.guideNeverShow) return false;
    openGuide();
    return true;
}

/** Scrolls the guide by touch. The browser doesn't, because the game cancels touches on its page. */
function scrollByTouch(body: HTMLElement): void {
    let lastY = 0;
    body.addEventListener('touchstart', ({ changedTouches: [touch] }) => {
        lastY = touch.clientY;
    });
    body.addEventListener(
        'touchmove',
        (event) => {
            const [{ clientY }] = event.changedTouches;
            body.scrollTop += lastY - clientY;
            lastY = clientY;
            if (event.cancelable) event.preventDefault();
        },
        { passive: false },
    );
}

/** Makes the guide's buttons and scrolling work, once the overlay is built. */
export function startGuide(root: ShadowRoot): void {
    const guide = MobileUI.query('#guideWindow');
    for (const type of POINTER_EVENTS) guide.addEventListener(type, (event) => event.stopPropagation());
    scrollByTouch(MobileUI.query('#guideBody'));
    const neverShow = MobileUI.query<HTMLInputElement>('#guideNeverShow');
    neverShow.addEventListener('change', () => {
        MobileUIPreferences.guideNeverShow = neverShow.checked;
        MobileUIPreferences.save();
    });
    bindTapAndHold(root, '#guideCloseButton', closeGuide);
    SlashCommands.add('mobileguide', getMobileText('GUIDE_TITLE'), openGuide, [], false);
}
