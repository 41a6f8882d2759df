/*
 * Changes display, sound and mouse settings from the chat. A plain switch runs through flip, which
 * inverts one field of a preference record and saves the record; the result usually goes to tell,
 * which picks the "on" or the "off" message. Settings with more than two states, or whose change
 * must reach the running game, have functions of their own, which also start or stop audio,
 * refresh the entities' names or reload their auras. The records are edited in place, so code that
 * holds the same object sees the new value.
 */
import type { Preferences } from '../../../core/state/PreferenceStore';
import { getMessage } from '../../../db/lookups/messages';
import { EffectManager } from '../../../effects/EffectManager';
import { EntityManager } from '../../../entities/EntityManager';
import { AudioPreferences } from '../../../preferences/AudioPreferences';
import { CameraPreferences } from '../../../preferences/CameraPreferences';
import { ControlsPreferences } from '../../../preferences/ControlsPreferences';
import { MapPreferences } from '../../../preferences/MapPreferences';
import { UIPreferences } from '../../../preferences/UIPreferences';
import { BGM } from '../../../renderer/audio/BGM';
import { Sound } from '../../../renderer/audio/Sound';
import { saveRecord } from '../../../ui/kit/placement';
import { reply } from './reply';
import { type CommandTable, command } from './SlashCommand';

/**
 * The levels stored in MapPreferences.aura. Their values matter beyond comparison, because
 * toggleAura adds the stored level to a message number.
 */
const NO_AURA = 0;
const REDUCED_AURA = 1;
const FULL_AURA = 2;
/**
 * The stored smoothlight number is an index into this list, so another order would put the wrong
 * text to a saved setting. The length decides where cycleLight wraps.
 */
const LIGHT_MODES = ['Posterization On', 'Smoothlight On', 'Smoothlight On with Gamma Correction'];

/** Switches a setting on or off, saves it and returns its new value. */
function flip<Field extends string>(record: Preferences<Record<NoInfer<Field>, boolean>>, field: Field): boolean {
    // A field that was never set counts as off, so its first flip turns it on.
    const isOn = !record[field];
    Object.assign(record, { [field]: isOn });
    saveRecord(record);
    return isOn;
}

/** Tells the player whether a setting is on. The message for "off" follows the one for "on". */
function tell(onMessage: number, isOn: boolean): void {
    // With 23, for example, "on" shows message 23 and "off" shows message 24.
    reply(getMessage(isOn ? onMessage : onMessage + 1));
}

/**
 * Does for a channel what flip does for a plain field, and reports the result as well. flip
 * doesn't fit here, because the boolean sits one level below the record that is saved.
 */
function flipAudio(channel: 'Sound' | 'BGM', onMessage: number): boolean {
    const setting = AudioPreferences[channel];
    setting.play = !setting.play;
    saveRecord(AudioPreferences);
    tell(onMessage, setting.play);
    return setting.play;
}

function toggleSound(): void {
    flipAudio('Sound', 27);
    // Runs whether the sound was just turned on or off, so the returned state isn't needed.
    Sound.stop();
}

function toggleMusic(): void {
    // When the music comes back on, the file name that BGM holds is handed back to it, so no track
    // has to be chosen here.
    if (flipAudio('BGM', 31)) BGM.play(BGM.filename);
    else BGM.stop();
}

function toggleLoginNotices(): void {
    // tell doesn't fit here, since it passes only a number, while these two messages each come
    // with a text of their own.
    if (flip(UIPreferences, 'li')) reply(getMessage(1044, 'Display online status of friends in Chat Window. [/li ON]'));
    else reply(getMessage(1045, 'Do not display online status of friends in Chat Window.  [/li OFF]'));
}

function toggleNames(): void {
    tell(722, flip(MapPreferences, 'showname'));
    // The new value is already stored at this point, so the refresh of each entity runs with it in
    // place.
    EntityManager.forEach((entity) => {
        entity.display.refresh(entity);
    });
}

/**
 * Stores and saves the level before the entities load their auras again, so that loading runs with
 * the new level in place.
 */
function setAura(aura: number): void {
    MapPreferences.aura = aura;
    saveRecord(MapPreferences);
    EntityManager.forEach((entity) => {
        entity.aura.load(EffectManager);
    });
}

function toggleFullAura(): void {
    // Only the full level counts as on: from 0 or 1 the command goes to 2, and from 2 it drops to
    // 1. Turning auras off altogether is left to toggleAura.
    const isFull = MapPreferences.aura !== FULL_AURA;
    tell(711, isFull);
    setAura(isFull ? FULL_AURA : REDUCED_AURA);
}

function toggleAura(): void {
    const { aura } = MapPreferences;
    // The level from before the change picks the message: 0 asks for 2994, 1 for 2995 and 2 for
    // 2996.
    reply(getMessage(2994 + aura, aura === NO_AURA ? 'Aura effect is ON' : 'Aura effect is OFF'));
    // Full and reduced auras both go to none, and none goes to reduced. A full aura is therefore
    // not restored by giving the command twice.
    setAura(aura === NO_AURA ? REDUCED_AURA : NO_AURA);
}

function cycleLight(): void {
    // Steps through 0, 1 and 2 and wraps around: from 2, (2 + 1) % 3 gives 0, the posterized mode.
    MapPreferences.smoothlight = (MapPreferences.smoothlight + 1) % LIGHT_MODES.length;
    saveRecord(MapPreferences);
    reply(LIGHT_MODES[MapPreferences.smoothlight]);
}

/** Commands for what the player sees and hears, and for the mouse. Every change is saved at once. */
// biome-ignore format: one command a row
export const settingCommands: CommandTable = {
    sound: command('Toggles playing of sound effects', toggleSound),
    bgm: command('Toggles playing of background music', toggleMusic),
    effect: command('Toggles the display of anything but basic graphical effects', () => tell(23, flip(MapPreferences, 'effect'))),
    mineffect: command("Enables less graphically intense effects. This command does not work for Wizard's AoE skills.", () => tell(687, flip(MapPreferences, 'mineffect'))),
    miss: command('Toggles display of the ‘miss’ animation', () => tell(317, flip(MapPreferences, 'miss'))),
    li: command('Toggles the chat announcements when a friend or a guild member connects or disconnects', toggleLoginNotices),
    showname: command('Returns to the original font', toggleNames),
    camera: command("Turns camera 'smoothing' off and on.", () => tell(319, flip(CameraPreferences, 'smooth'))),
    fog: command('Turns fog on and off', () => reply(`fog ${flip(MapPreferences, 'fog') ? 'on' : 'off'}`)),
    lightmap: command('Removes shade effects and a majority of lighting effects', () => flip(MapPreferences, 'lightmap')),
    noctrl: command('Allows attacking monsters continuously with only one left-click', () => tell(717, flip(ControlsPreferences, 'noctrl')), 'nc'),
    noshift: command(' Allows targeting monsters or other players in PvP arenas with support skills without having to press the Shift key', () => tell(701, flip(ControlsPreferences, 'noshift')), 'ns'),
    snap: command('The mouse cursor semi-automatically moves to the target', () => tell(271, flip(ControlsPreferences, 'snap'))),
    itemsnap: command('The mouse cursor semi-automatically moves to the loot', () => tell(276, flip(ControlsPreferences, 'itemsnap'))),
    window: command('Toggles snapping/magnetism between windows', () => reply(`Window magnet ${flip(UIPreferences, 'windowmagnet') ? 'ON' : 'OFF'}`), 'wi'),
    aura: command('Minimizes the aura effect for level 99 and 175 characters', toggleFullAura),
    aura2: command('Disables the aura effect for level 99 and 175 characters', toggleAura),
    smoothlight: command('Cycles the posterization effect of the lightmap: on, off, off with gamma correction', cycleLight),
};
