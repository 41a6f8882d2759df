/*
 * Joins parts of the game that call each other through shared link objects instead of importing
 * one another. `startWindows` imports both sides and puts the real functions and classes into
 * those objects, so a caller finds its target there at the time of the call. It also registers
 * handlers for resizing, a restored graphics context and entering a map, and ends by starting the
 * page layer and the screen capture.
 */
import { AIDriver } from '../ai/AIDriver';
import { JoystickUI } from '../controls/gamepad/JoystickUI/JoystickUI';
import { openEntityMenu } from '../controls/map/openEntityMenu';
import { ScreenCapture } from '../controls/ScreenCapture';
import { onDemandModules } from '../db/stages/onDemandModules';
import { EffectLinks } from '../effects/EffectLinks';
import { StrAnimationEffect } from '../effects/str/StrAnimationEffect';
import { foundEffects } from '../effects/table/foundEffects';
import { mapStrEffectsToSkills } from '../effects/table/mapStrEffectsToSkills';
import { findCursorMagnet } from '../entities/control/findCursorMagnet';
import { EntityComposite } from '../entities/drawing/EntityComposite';
import { EntityLinks } from '../entities/EntityLinks';
import { EntityManager } from '../entities/EntityManager';
import { errorBox } from '../network/errorBox';
import { nameInSession } from '../player/nameInSession';
import { Cursor } from '../renderer/cursor/Cursor';
import { Renderer } from '../renderer/frame/Renderer';
import { MapScene } from '../scene/MapScene';
import { startPageLayer } from '../ui/window/startPageLayer';
import { UIManager } from '../ui/window/UIManager';
import { WindowLinks } from '../ui/window/WindowLinks';
import { ChatBox } from '../windows/chat/ChatBox/ChatBox';
import { CaptchaSelector } from '../windows/events/captcha/CaptchaSelector';
import { NpcBox } from '../windows/npcs/NpcBox';

/**
 * Sets the functions by which the windows and the rest of the game call each other. Runs before the first window is
 * shown.
 */
export function startWindows(): void {
    nameInSession();
    Renderer.onResize(UIManager.fixResizeOverflow);
    Renderer.afterContextRestored(() => EntityComposite.reset());
    Cursor.findMagnet = findCursorMagnet;
    EntityLinks.captchaSelector = CaptchaSelector;
    // A function rather than a value, so that each call sees whether the dialog is shown at that
    // moment.
    EntityLinks.isDialogOpen = () => NpcBox.isShown;
    EntityLinks.openEntityMenu = openEntityMenu;
    EntityLinks.strAnimationEffect = StrAnimationEffect;
    onDemandModules.effectFinder = foundEffects;
    // Both steps belong to one call, and the mapping has finished before `show` runs.
    onDemandModules.mergeStrEffects = () => {
        mapStrEffectsToSkills();
        foundEffects.show();
    };
    EffectLinks.sayAloud = (line) => ChatBox.onRequestTalk('', line, ChatBox.TYPE.PUBLIC);
    MapScene.onEntering(() => JoystickUI.onRestore());
    // The driver is already imported here, so the promise resolves without loading anything. The
    // async function only gives it the form of a loader.
    onDemandModules.loadAIDriver = async () => AIDriver;
    WindowLinks.aiDriver = AIDriver;
    WindowLinks.entities = EntityManager;
    errorBox.show = (text) => UIManager.showErrorBox(text);
    startPageLayer();
    ScreenCapture.init();
}
