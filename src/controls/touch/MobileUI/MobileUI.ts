import { BrowserContext } from '../../../core/BrowserContext';
import { KeyState } from '../../../core/input/KeyState';
import { Session } from '../../../core/state/Session';
import { spans } from '../../../core/state/spans';
import { MobileUIPreferences } from '../../../preferences/MobileUIPreferences';
import { GUIComponent } from '../../../ui/window/GUIComponent';
import { getSceneSize } from '../../../ui/window/getSceneSize';
import { closeByEscape } from '../../../ui/window/keyRouting';
import { Layer, leaveLayer, placeOnTop } from '../../../ui/window/layers';
import { UIManager } from '../../../ui/window/UIManager';
import type { ShortCutCommand } from '../../../ui/window/windowTypes';
import { SlashCommands } from '../../../windows/chat/commands/SlashCommands';
import { StatusIcons } from '../../../windows/status/StatusIcons/StatusIcons';
import { toggleAutoFollow } from '../../map/autoFollow';
import { attackFocusedTarget, pickUpNearestItem, talkToNearestNpc } from '../../map/combatActions';
import { dispatchGameKey, pressGameKey } from '../../map/pressGameKey';
import { targetSwitches } from '../../map/targetSwitches';
import { toggleAutoTargeting, toggleTouchTargeting } from '../../map/touchTargeting';
import { unlessFrozen } from '../../map/unlessFrozen';
import { applyMobileTexts, loadServerMobileTexts } from './applyMobileTexts';
import { bindTapAndHold } from './bindTapAndHold';
import controls from './controls.html?raw';
import { createWalkControl, type WalkControl } from './createWalkControl';
import { HotkeyRows } from './HotkeyRows';
import styles from './MobileUI.css?raw';
import markup from './MobileUI.html?raw';
import { openGuideOnce, startGuide } from './mobileGuide';

/** The controls that are hidden and shown together with the hotkeys. */
const CONTROLS =
    '#topBar, #leftBar, #rightBar, #joystickContainer, #buttonContainer, ' +
    '#attackButton, #pickupButton, #talktonpcButton, #switchshorcutButton';

type RowSwitch = HTMLElement & { currentSetIndex?: number };

const renderHotkeys = () =>
    HotkeyRows.flatMap((row) =>
        row.map(
            ({ id, label }, index) =>
                `<button type="button" id="${id}" class="FButton disabled" data-slot="${index + 1}" data-tip-arg="${label}">${label}</button>`,
        ),
    ).join('');

function markWhilePressed(button: HTMLElement): void {
    for (const type of ['mousedown', 'touchstart']) {
        button.addEventListener(type, () => button.classList.add('pressed'), { passive: true });
    }
    for (const type of ['mouseup', 'mouseleave', 'touchend', 'touchcancel']) {
        button.addEventListener(type, () => button.classList.remove('pressed'));
    }
}

class MobileUIWindow extends GUIComponent {
    override needFocus = false;
    override staysAtWarp = true;
    /**
     * The markup of controls to build instead of the overlay's own, set before the overlay is built. It must contain
     * the joystick. A button with the id of one of the overlay's buttons has the same function.
     */
    otherControls: string | undefined;
    /** One entry for each open part of the overlay. While there is any, the overlay lies in front of the windows. */
    private readonly lifts = new Set<object>();
    private areControlsShown = false;
    private walkControl: WalkControl | undefined;

    /** Whether a finger pushes the joystick in some direction. */
    get isJoystickPushed(): boolean {
        return this.walkControl?.isPushed ?? false;
    }

    override render(): string {
        const ownControls = () => controls.replace('<!-- hotkeys -->', renderHotkeys());
        return markup.replace('<!-- controls -->', this.otherControls ?? ownControls());
    }

    override init(): void {
        const root = this.getRoot();
        if (!root) return;
        for (const button of root.querySelectorAll<HTMLElement>('.buttons, .FButton')) markWhilePressed(button);
        this.bindButtons(root);
        this.walkControl?.destroy();
        this.walkControl = createWalkControl(root);
        startGuide(root);
        applyMobileTexts();
        loadServerMobileTexts();
    }

    override onAppend(): void {
        // Controls that replace the overlay's own are meant for touch, so the device counts as one with a touch screen.
        if (this.otherControls !== undefined) Session.isTouchDevice = true;
        this.ui?.css({ top: 0, left: 0 });
        this.showSwitches();
        this.takePlace();
        this.showSwitches();
        this.walkControl?.resume();
        if (Session.isTouchDevice) {
            this.ui?.show();
            openGuideOnce();
        } else {
            this.ui?.hide();
        }
    }

    override onRemove(): void {
        Object.assign(MobileUIPreferences, { x: 0, y: 0, zIndex: Layer.CONTROLS, ...getSceneSize() });
        MobileUIPreferences.save();
    }

    override onShortCut({ cmd }: ShortCutCommand): void {
        switch (cmd) {
            case 'SHOW':
                Session.isTouchDevice = true;
                this.show();
                break;
            case 'TOGGLE':
                this.toggleControls();
                break;
            case 'TG':
                toggleTouchTargeting();
                break;
            case 'AT':
                toggleAutoTargeting();
                break;
            case 'ATK':
                attackFocusedTarget();
                break;
        }
    }

    /**
     * Brings the overlay in front of the windows while a part of it is open, which Escape then closes by `close`. Returns a
     * function that ends this.
     */
    lift(close?: () => void): () => void {
        const lift = {};
        this.lifts.add(lift);
        this.takePlace();
        const stopKeys = close && this._host && closeByEscape(this._host, close);
        return () => {
            stopKeys?.();
            if (this.lifts.delete(lift) && this.lifts.size === 0) this.takePlace();
        };
    }

    /** Ends the walk by joystick, even if the finger stays on it. */
    letGoOfJoystick(): void {
        this.walkControl?.stop();
    }

    /** Shows the overlay once it is built. True when its guide has opened by itself. */
    override show(): boolean {
        if (!this.ui) return false;
        this.query('#MobileUI').classList.remove('guideOnly');
        this.ui.show();
        return openGuideOnce();
    }

    /** Shows or hides all controls except the button for this. */
    toggleControls(): void {
        this.areControlsShown = !this.areControlsShown;
        for (const control of this.getRoot()?.querySelectorAll(CONTROLS) ?? []) {
            control.classList.toggle('disabled', !this.areControlsShown);
        }
        this.showRow(this.areControlsShown ? 0 : undefined);
        if (!this.areControlsShown && Session.TouchTargeting) toggleTouchTargeting();
    }

    cycleSkillRow(): void {
        const rowSwitch = this.query<RowSwitch>('#switchshorcutButton');
        rowSwitch.currentSetIndex = ((rowSwitch.currentSetIndex ?? 0) + 1) % HotkeyRows.length;
        this.showRow(rowSwitch.currentSetIndex);
    }

    toggleStatusIcons(): void {
        if (!StatusIcons.ui) return;
        const areShown = StatusIcons.ui.toggle().css('display') !== 'none';
        this.mark('toggleStatusButton', 'active', areShown);
    }

    /** Marks the buttons of targeting and following that are turned on. */
    showSwitches(): void {
        const { TouchTargeting, AutoTargeting, autoFollow } = Session;
        this.mark('toggleTargetingButton', 'active', TouchTargeting);
        this.mark('toggleAutoTargetButton', 'active', AutoTargeting);
        this.mark('toggleAutoFollowButton', 'active', autoFollow);
        this.mark('toggleAutoTargetButton', 'disabled', !TouchTargeting);
        this.mark('toggleAutoFollowButton', 'disabled', !TouchTargeting);
    }

    private takePlace(): void {
        if (!this._host) return;
        if (this.lifts.size > 0) {
            placeOnTop(this._host);
        } else {
            leaveLayer(this._host);
            this._host.style.zIndex = String(Layer.CONTROLS);
        }
    }

    private bindButtons(root: ShadowRoot): void {
        const actions: Readonly<Record<string, () => void>> = {
            toggleUIButton: () => this.toggleControls(),
            fullscreenButton: () => {
                if (BrowserContext.isFullScreen()) BrowserContext.cancelFullScreen();
                else BrowserContext.requestFullScreen();
            },
            switchshorcutButton: () => this.cycleSkillRow(),
            attackButton: unlessFrozen(attackFocusedTarget),
            pickupButton: unlessFrozen(pickUpNearestItem),
            talktonpcButton: unlessFrozen(talkToNearestNpc),
            f10Button: () => dispatchGameKey(KeyState.F10),
            f12Button: () => dispatchGameKey(KeyState.F12),
            insButton: unlessFrozen(() => SlashCommands.processCommand('sit')),
            toggleStatusButton: () => this.toggleStatusIcons(),
            toggleTargetingButton: toggleTouchTargeting,
            toggleAutoFollowButton: toggleAutoFollow,
            toggleAutoTargetButton: toggleAutoTargeting,
        };
        for (const [id, action] of Object.entries(actions)) bindTapAndHold(root, `#${id}`, action);
        for (const { id, keyCode } of HotkeyRows.flat()) {
            bindTapAndHold(
                root,
                `#${id}`,
                unlessFrozen(() => pressGameKey(keyCode)),
            );
        }
    }

    private showRow(shownRow: number | undefined): void {
        for (const [row, hotkeys] of HotkeyRows.entries()) {
            for (const { id } of hotkeys) this.mark(id, 'disabled', row !== shownRow);
        }
    }

    private mark(id: string, marker: 'active' | 'disabled', isOn: boolean): void {
        const button = this.getRoot()?.getElementById(id);
        button?.classList.toggle(marker, isOn);
        if (marker === 'active') button?.setAttribute('aria-pressed', String(isOn));
    }
}

/** The touch controls over the map view. */
export const MobileUI = UIManager.addComponent(new MobileUIWindow('MobileUI', styles, { form: 'hud' }));

targetSwitches.onChange(() => MobileUI.showSwitches());
// A change of map takes the overlay from the page too, but the finger that stays on the joystick walks on afterwards.
spans.stay.onEnd(() => MobileUI.letGoOfJoystick());
