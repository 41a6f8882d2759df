import { after } from '../../../core/after';

const TIMEOUT_MS = 15_000;

export interface CatalogueProduct {
    readonly name: string;
    /** How many pieces an account may buy in total. */
    readonly lifetimeLimit?: number;
}

/** The web site's products by item id. */
export type Catalogue = ReadonlyMap<number, CatalogueProduct>;

const isCount = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) > 0;
const fieldsOf = (value: unknown): Record<string, unknown> => (typeof value === 'object' ? { ...value } : {});

/** Reads the products. Invalid ones are skipped. */
function readCatalogue(content: unknown): Catalogue {
    const { products } = fieldsOf(content);
    const catalogue = new Map<number, CatalogueProduct>();
    for (const record of Array.isArray(products) ? products : []) {
        const { item_id: itemId, name, max_per_account: limit } = fieldsOf(record);
        if (!isCount(itemId) || typeof name !== 'string') continue;
        catalogue.set(itemId, { name: name.trim(), lifetimeLimit: isCount(limit) ? limit : undefined });
    }
    return catalogue;
}

/**
 * Loads names and limits of items from the web site. The shop works without them, so any failure gives an empty
 * catalogue.
 */
export async function loadCatalogue(origin: string): Promise<Catalogue> {
    const abort = new AbortController();
    const stopTimer = after(TIMEOUT_MS, () => abort.abort());
    try {
        const request = { cache: 'no-store', credentials: 'omit', signal: abort.signal } as const;
        const response = await fetch(`${origin}/mobile-catalog`, request);
        return readCatalogue(response.ok ? await response.json() : undefined);
    } catch {
        return new Map();
    } finally {
        stopTimer();
    }
}
