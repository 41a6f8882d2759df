import { Emitter } from '../../core/Emitter';
import { ConfigStore } from '../../core/state/ConfigStore';
import { PACKETVER } from '../../core/state/PACKETVER';
import type { GUIComponent } from './GUIComponent';
import type { DatedVariants, UIController, UIControllerOperations, VariantOf, VersionDescriptor } from './windowTypes';

const LOG_STYLE = 'color:#007000';
/** Since this client date, windows have the renewed look. */
const RENEWED_DATE = 20_090_601;

interface Family {
    /** An object that behaves like the chosen layout. */
    readonly proxy: unknown;
    readonly controller: UIControllerOperations<GUIComponent>;
    readonly versionInfo: VersionDescriptor;
    readonly publicName: string;
    readonly phase: string | undefined;
}

/** The name of the chosen layout, by the window's public name. */
const aliases = new Map<string, string>();

const _registry: Family[] = [];

/** The newest layout that is later than `after` and not later than the client date, or else `best`. */
function findLatest(
    variants: DatedVariants<GUIComponent> | undefined,
    best: readonly [number, GUIComponent],
): readonly [number, GUIComponent] {
    let latest = best;
    for (const [key, variant] of Object.entries(variants ?? {})) {
        const date = Number.parseInt(key, 10);
        if (date > latest[0] && date <= PACKETVER.value) latest = [date, variant];
    }
    return latest;
}

function selectByDate(publicName: string, descriptor: VersionDescriptor): GUIComponent {
    const common = findLatest(descriptor.common, [0, descriptor.default]);
    const [, variant] = findLatest(ConfigStore.get('renewal') === true ? descriptor.re : descriptor.prere, common);
    aliases.set(publicName, variant.name);
    console.log(`%c[UIVersion] ${publicName}: ${variant.name}`, LOG_STYLE);
    return variant;
}

function createController(
    publicName: string,
    descriptor: VersionDescriptor,
): { proxy: unknown; controller: UIControllerOperations<GUIComponent> } {
    const stored = new Map<PropertyKey, unknown>();
    const layoutChosen = new Emitter<[GUIComponent]>();
    let selected: GUIComponent | undefined;

    const use = (variant: GUIComponent) => {
        selected = variant;
        aliases.set(publicName, variant.name);
        for (const [name, value] of stored) Reflect.set(variant, name, value);
        layoutChosen.emit(variant);
    };
    const useAndLog = (variant: GUIComponent) => {
        use(variant);
        console.log(`[UIVersion] ${publicName}: ${variant.name}`);
    };
    const controller: UIControllerOperations<GUIComponent> = {
        selectUIVersion: () => use(selectByDate(publicName, descriptor)),
        selectUIVersionWithJob(jobClass) {
            const { job } = descriptor;
            useAndLog(job?.[jobClass] ?? job?.default ?? descriptor.default);
        },
        selectSpecificUIVersion: (date) => useAndLog(descriptor.common?.[date] ?? descriptor.default),
        selectUIVersionDefault: () => use(descriptor.default),
        getUI: () => selected,
        onLayoutChosen: layoutChosen.on,
    };
    const proxy = new Proxy(controller, {
        get(own, name, proxy) {
            if (Object.hasOwn(own, name)) return Reflect.get(own, name, proxy);
            if (!selected) return stored.get(name);
            const value: unknown = Reflect.get(selected, name);
            return typeof value === 'function' ? value.bind(selected) : value;
        },
        set(own, name, value, proxy) {
            if (Object.hasOwn(own, name)) return Reflect.set(own, name, value, proxy);
            stored.set(name, value);
            return selected ? Reflect.set(selected, name, value) : true;
        },
        has: (own, name) => Object.hasOwn(own, name) || stored.has(name) || (selected ? name in selected : false),
    });
    return { proxy, controller };
}

/** Chooses the layout of windows that have several, by client date, game-rules mode or job class. */
export const UIVersionSelector = {
    _registry,

    /** The name of the chosen layout, or false before a choice. */
    getUIAlias(publicName: string): string | false {
        return aliases.get(publicName) ?? false;
    },

    selectUIVersion: selectByDate,

    /**
     * Creates an object that always behaves like the chosen layout of a window. `phase` is "char" for windows of the
     * character screens, or undefined.
     */
    getUIController<Descriptor extends VersionDescriptor>(
        publicName: string,
        descriptor: Descriptor,
        { phase }: { readonly phase?: string } = {},
    ): UIController<VariantOf<Descriptor>> {
        const { proxy, controller } = createController(publicName, descriptor);
        _registry.push({ proxy, controller, versionInfo: descriptor, publicName, phase });
        return proxy as UIController<VariantOf<Descriptor>>;
    },

    /** Chooses the layouts of the game's windows, including those that depend on the job. */
    selectAll(): void {
        for (const { controller, versionInfo, phase } of _registry) {
            if (!versionInfo.job && phase !== 'char') controller.selectUIVersion();
        }
    },

    /** Chooses the layouts for the character screens. */
    selectAllChar(): void {
        for (const { controller, phase } of _registry) {
            if (phase === 'char') controller.selectUIVersion();
        }
    },

    selectAllDefaults(): void {
        for (const { controller } of _registry) controller.selectUIVersionDefault();
    },

    getEquipmentVersion: getRenewedLayout,
    getWinStatsVersion: getRenewedLayout,
    getInventoryVersion: getRenewedLayout,
};

/** The number of the layout: 1 for the renewed look, 0 for the earlier one. */
function getRenewedLayout(): 0 | 1 {
    switch (ConfigStore.get('clientVersionMode')) {
        case 'PacketVer':
            return PACKETVER.value >= RENEWED_DATE ? 1 : 0;
        case 'PreRenewal':
            return 0;
        default:
            return 1;
    }
}
