import type { ItemEntry } from '../../../db/lookups/items/ItemEntry';
import type { EnchantCost, EnchantGroup, ItemReference } from '../../../db/state/itemRecords';
import { isSameThing } from '../../../player/belongings/HeldItem';
import type { Holdings } from '../workbench/Holdings';
import {
    type EnchantAction,
    findFreeSlot,
    findRefusal,
    getGrade,
    isAffordable,
    listAvailableActions,
    listUpgradable,
    resolveId,
} from './enchantRules';

/** A line of the enchant list. */
export interface EnchantChoice {
    readonly enchant: ItemReference;
    readonly isChosen?: boolean;
    /** Chooses this line. It is missing for a line that only informs. */
    readonly choose?: () => void;
}

/** The slot, the choices and the cost of the current action. */
interface Terms {
    readonly slot?: number;
    readonly choices: readonly EnchantChoice[];
    /** The cost of the action; missing while there is nothing to pay for. */
    readonly cost?: EnchantCost;
    /** The chosen perfect enchant. */
    readonly enchantId?: number;
}

export interface EnchantPlan extends Terms {
    readonly action: EnchantAction;
    readonly available: readonly EnchantAction[];
    readonly canStart: boolean;
}

/** The player's choices since the enchant window was opened. */
export class EnchantSelection {
    readonly groupId: number;
    readonly group: EnchantGroup | null;
    item: ItemEntry | undefined;
    /** What the player has chosen to do. The plan has another action while an item doesn't allow this one. */
    action: EnchantAction = 'random';

    private selectedPerfect: string | undefined;
    private selectedUpgradeSlot: number | undefined;

    constructor(groupId: number, group: EnchantGroup | null) {
        this.groupId = groupId;
        this.group = group;
    }

    select(item: ItemEntry | undefined): void {
        this.item = item;
        this.selectedPerfect = this.selectedUpgradeSlot = undefined;
    }

    /**
     * Returns the carried items that the enchant group accepts. Drops the selected item when it is no longer one of
     * them.
     */
    sift(carried: readonly ItemEntry[]): ItemEntry[] {
        const accepted = carried.filter((entry) => !findRefusal(this.group, entry));
        const { item } = this;
        this.item = item && accepted.find((entry) => entry.index === item.index && isSameThing(entry, item));
        if (!this.item) this.select(undefined);
        return accepted;
    }

    /** Plans the chosen action, or the first available one if the chosen one is not available. */
    plan(holdings: Holdings): EnchantPlan {
        const { group, item } = this;
        if (!group || !item) return { action: this.action, available: [], choices: [], canStart: false };
        const available = listAvailableActions(group, item);
        const action = available.includes(this.action) ? this.action : (available[0] ?? this.action);
        const isAvailable = available.includes(action);
        const terms = this.findTerms(group, item, action, isAvailable);
        const canPay = terms.cost !== undefined && isAffordable(terms.cost, holdings);
        return { ...terms, action, available, canStart: canPay && isAvailable };
    }

    private findTerms(group: EnchantGroup, item: ItemEntry, action: EnchantAction, isAvailable: boolean): Terms {
        if (action === 'reset') return { choices: [], cost: isAvailable ? group.reset : undefined };
        if (action === 'upgrade') return this.findUpgradeTerms(group, item);
        const slot = findFreeSlot(group, item);
        const record = group.slots[slot ?? -1];
        if (!record) return { slot, choices: [] };
        if (action === 'random') {
            const results = record.random[getGrade(item)] ?? record.random[0] ?? [];
            return { slot, choices: results.map((enchant) => ({ enchant })), cost: record.require };
        }
        const chosen = this.selectedPerfect === undefined ? undefined : record.perfect[this.selectedPerfect];
        const choices = Object.entries(record.perfect).map(([key, enchant]) => ({
            enchant,
            isChosen: enchant === chosen,
            choose: () => {
                this.selectedPerfect = key;
            },
        }));
        return { slot, choices, cost: chosen, enchantId: chosen && resolveId(chosen) };
    }

    private findUpgradeTerms(group: EnchantGroup, item: ItemEntry): Terms {
        const upgradable = listUpgradable(group, item);
        const chosen = upgradable.find(({ slot }) => slot === this.selectedUpgradeSlot) ?? upgradable.at(0);
        const choices = upgradable.map(({ slot, upgrade }) => ({
            enchant: upgrade.result.base ? upgrade.result : upgrade,
            isChosen: slot === chosen?.slot,
            choose: () => {
                this.selectedUpgradeSlot = slot;
            },
        }));
        return { slot: chosen?.slot, choices, cost: chosen?.upgrade };
    }
}
