import { ConfigStore } from '../core/state/ConfigStore';

const OPERATIONS = `assert clear count countReset debug dir dirxml error group groupCollapsed groupEnd info log profile
    profileEnd table time timeEnd timeLog timeStamp trace warn`.split(/\s+/);

const silentSink = Object.fromEntries(OPERATIONS.map((name) => [name, () => {}])) as unknown as Console;
let realSink: Console | undefined;

/** Switches the log output of the whole page, which is off unless it is configured. */
export const ConsoleManager = {
    init(): void {
        // At a second start, the page's console may already be the silent one, so the first one is kept.
        realSink ??= console;
    },

    toggle(): void {
        if (!realSink) return;
        const isWanted = ConfigStore.get('development', false) || ConfigStore.get('enableConsole', false);
        const isOn = isWanted && !ConfigStore.get('disableConsole', false);
        realSink.log(
            `%c[ConsoleManager] %cOutput to console is %c${isOn ? 'ENABLED' : 'DISABLED'}`,
            'color:#3344EE',
            'color:inherit',
            isOn ? 'color:#007000' : 'color:#700000',
        );
        globalThis.console = isOn ? realSink : silentSink;
    },
};
