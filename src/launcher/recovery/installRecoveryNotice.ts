import { holdBack } from '../../ui/window/holdBack';
import { shownFreezeWindows } from '../../ui/window/shownFreezeWindows';
import type { RecoveryController } from './createRecoveryFactory';
import type { RecoveryState } from './RecoverySocket';
import './recoveryNotice.css';

declare global {
    interface WindowEventMap {
        /** Tells listeners outside the game about a recovery. */
        'hvl-zozoziva-recovery': CustomEvent<Pick<RecoveryState, 'stage'>>;
    }
}

function createButton(label: string, action: () => void): HTMLButtonElement {
    const button = Object.assign(document.createElement('button'), { type: 'button', textContent: label });
    button.addEventListener('click', action);
    return button;
}

function createPanel(controller: RecoveryController, planned: boolean) {
    const panel = Object.assign(document.createElement('div'), {
        id: 'hvl-recovery',
        role: 'status',
        ariaLive: 'polite',
    });
    const line = panel.appendChild(document.createElement('p'));
    if (!planned) panel.append(createButton('Reconnect with automation stopped', controller.stopAutomation));
    panel.append(createButton('Cancel reconnect', controller.cancel));
    // Keeps presses from the map, which listens to the whole page and would cancel the click of a finger.
    for (const type of ['mousedown', 'touchstart']) {
        panel.addEventListener(type, (event) => event.stopPropagation(), { passive: true });
    }
    document.body.append(panel);
    holdBack(panel);
    return { panel, line };
}

function describe({ planned, secondsLeft, stop }: RecoveryState): string {
    const title = planned ? 'Reconnecting after server restart… ' : 'ZozoZiva reconnecting… ';
    return `${title}${secondsLeft}s remaining.${stop ? ' Automation will stay stopped.' : ''}`;
}

/**
 * Returns a function that takes each state of a recovery. While the connection is being restored, a notice is shown and
 * the game takes no input.
 */
export function installRecoveryNotice(
    controller: RecoveryController,
    session: { FreezeUI: boolean },
): (state: RecoveryState) => void {
    let notice: ReturnType<typeof createPanel> | undefined;
    return (state) => {
        window.dispatchEvent(new CustomEvent('hvl-zozoziva-recovery', { detail: { stage: state.stage } }));
        if (state.stage === 'retrying') {
            notice ??= createPanel(controller, state.planned);
            session.FreezeUI = true;
            notice.line.textContent = describe(state);
        } else if (notice) {
            notice.panel.remove();
            // `FreezeUI` is calculated anew. If a box was closed meanwhile, the old value would freeze the game for
            // good.
            session.FreezeUI = shownFreezeWindows.size > 0;
            notice = undefined;
        }
    };
}
