// Some modules call functions that another module sets. If one is missing, nothing happens and no error appears. So
// this test checks all of them once the game has started.
import { afterAll, beforeAll, expect, type MockInstance, test, vi } from 'vitest';
import { useSampleGame } from '../../../tools/testing/useSampleGame';
import { EffectLinks } from '../../effects/EffectLinks';
import { GameEngine } from '../../engine/GameEngine';
import { MapEngine } from '../../engine/map/MapEngine';
import { EntityLinks } from '../../entities/EntityLinks';
import { NetworkManager } from '../../network/NetworkManager';
import { ShortCutControls, SLASH_COMMAND } from '../../preferences/ShortCutControls';
import { UIManager } from '../../ui/window/UIManager';
import { UIVersionSelector } from '../../ui/window/UIVersionSelector';
import { WindowLinks } from '../../ui/window/WindowLinks';
import { MENU_ENTRIES } from '../../windows/status/BasicInfo/MENU_ENTRIES';
import { WindowCatalogue } from '../../windows/WindowCatalogue';
import { startOnline } from './startOnline';

const FEATURES = ['MapName', 'CashShop', 'Bank', 'RefineUI', 'CheckAttendance', 'Achievements'];
const EMPTY_FUNCTION = /=>\s*(\{\s*\}|false)$/;
/**
 * Windows that get their callbacks after the start: those before the map from the login and the character select, and
 * each signboard when it is created.
 */
const FILLED_ELSEWHERE = /^(Intro|WinList|WinLogin|CharSelect|CharCreate|EntitySignboard)/;
/** Callbacks that are set each time the window opens, to ask the player one question. */
const FILLED_WHEN_ASKED = new Set(['onIndexSelected', 'onSelectMenu', 'onPetSelected', 'onTry', 'onSend', 'onSubmit']);

const groupFiles = import.meta.glob<Record<string, { init(): void }>>('../../engine/handlers/*/*{Handlers,Engine}.ts', {
    eager: true,
});
const starts = new Map<string, MockInstance>();

useSampleGame({ sprites: true, config: Object.fromEntries(FEATURES.map((name) => [`enable${name}`, true])) });

beforeAll(async () => {
    for (const [path, exports] of Object.entries(groupFiles)) {
        const name = path.replace(/.*\/|\.ts$/g, '');
        starts.set(name, vi.spyOn(exports[name], 'init'));
    }
    vi.spyOn(GameEngine, 'init').mockReturnValue();
    vi.spyOn(NetworkManager, 'connect').mockReturnValue(() => {});
    await startOnline({ streamed: true });
    MapEngine.needsUIVerUpdate = true;
    MapEngine.init(0, 0, 'meadow.gat');
});

afterAll(() => vi.restoreAllMocks());

test('every handler group is started', () => {
    expect([...starts.keys()]).toContain('EntityHandlers');
    expect([...starts].filter(([, init]) => init.mock.calls.length !== 1).map(([name]) => name)).toEqual([]);
});

test('every link is filled', () => {
    // If a record such as `WindowLinks` gets a new member, the compiler reports an error until it is listed here.
    const any = expect.anything();
    expect(EffectLinks).toEqual({ sayAloud: any } satisfies Required<EffectLinks>);
    expect(WindowLinks).toEqual({
        entities: any,
        gameEngine: any,
        phoneLayer: any,
        aiDriver: any,
    } satisfies Required<WindowLinks>);
    expect(EntityLinks).toEqual({
        isDialogOpen: any,
        openEntityMenu: any,
        captchaSelector: any,
        strAnimationEffect: any,
    } satisfies Required<EntityLinks>);
});

test('no window of the map is left with an empty callback', () => {
    const families = UIVersionSelector._registry.map(({ publicName }) => publicName);
    // A window with several layouts has callbacks only in the chosen layout.
    const isLayout = (name: string) => families.some((family) => new RegExp(`^${family}(V\\d+)?$`).test(name));
    const names = [...families, ...[...UIManager.components.keys()].filter((name) => !isLayout(name))];
    const empty = names
        .filter((name) => !FILLED_ELSEWHERE.test(name))
        .flatMap((name) =>
            Object.entries(WindowCatalogue.find(name) ?? {})
                .filter(([, value]) => typeof value === 'function' && EMPTY_FUNCTION.test(String(value)))
                .filter(([slot]) => !FILLED_WHEN_ASKED.has(slot))
                .map(([slot]) => `${name}.${slot}`),
        );
    expect(empty).toEqual([]);
});

test('every key and menu entry names a window that answers it', () => {
    const bound = Object.values(ShortCutControls.ShortCuts).map((entry) => entry?.component ?? '');
    const deaf = bound.filter((name) => name !== SLASH_COMMAND && !WindowCatalogue.find(name)?.onShortCut);
    const listed = Object.values(MENU_ENTRIES).flatMap(({ window }) => window ?? []);
    const stuck = listed.filter((name) => name !== 'Escape' && !('toggle' in (WindowCatalogue.find(name) ?? {})));
    expect([...deaf, ...stuck]).toEqual([]);
});
