interface Bucket {
    /** The game tick at which `tokens` was last refilled. */
    at: number;
    tokens: number;
}

interface KindRecord extends Bucket {
    /** The limits of each owner by id, in order of creation. */
    readonly entities: Map<number, Bucket>;
}

interface Capacity {
    readonly kind: number;
    readonly owner: number;
}

/** The time after which a used-up limit is back at its maximum. */
const REFILL_MS = 100;
const MAX_OWNERS = 256;
const HIT_CAPACITY: Capacity = { kind: 12, owner: 3 };
const OTHER_CAPACITY: Capacity = { kind: 24, owner: 6 };

function refill(bucket: Bucket, tick: number, capacity: number): void {
    const gained = (Math.max(0, tick - bucket.at) * capacity) / REFILL_MS;
    bucket.tokens = Math.min(capacity, bucket.tokens + gained);
    bucket.at = tick;
}

export interface EffectBudgetSnapshot {
    readonly accepted: number;
    readonly skipped: number;
    /** The number of owners that are remembered. One with two kinds of effects counts twice. */
    readonly tracked: number;
}

/**
 * Limits the number of hit flashes and floating numbers in a crowded fight, for each kind of effect and for each entity
 * that owns them.
 */
class EffectLimiter {
    private readonly kinds = new Map<string, KindRecord>();
    private accepted = 0;
    private skipped = 0;

    /** Whether the owner may show another effect of this kind now. */
    allow(kind: string, owner: number, tick: number): boolean {
        const capacity = kind === 'hit' ? HIT_CAPACITY : OTHER_CAPACITY;
        const all = this.getKind(kind, tick, capacity.kind);
        refill(all, tick, capacity.kind);
        const own = this.getOwner(all, owner, tick, capacity.owner);
        refill(own, tick, capacity.owner);
        if (all.tokens < 1 || own.tokens < 1) {
            this.skipped++;
            return false;
        }
        all.tokens--;
        own.tokens--;
        this.accepted++;
        return true;
    }

    reset(): void {
        this.kinds.clear();
        this.accepted = 0;
        this.skipped = 0;
    }

    snapshot(): EffectBudgetSnapshot {
        let tracked = 0;
        for (const { entities } of this.kinds.values()) tracked += entities.size;
        return { accepted: this.accepted, skipped: this.skipped, tracked };
    }

    private getKind(kind: string, tick: number, capacity: number): KindRecord {
        let record = this.kinds.get(kind);
        if (!record) {
            record = { at: tick, tokens: capacity, entities: new Map() };
            this.kinds.set(kind, record);
        }
        return record;
    }

    private getOwner({ entities }: KindRecord, owner: number, tick: number, capacity: number): Bucket {
        let bucket = entities.get(owner);
        if (!bucket) {
            bucket = { at: tick, tokens: capacity };
            entities.set(owner, bucket);
            const [oldest] = entities.keys();
            if (entities.size > MAX_OWNERS) entities.delete(oldest);
        }
        return bucket;
    }
}

export const EffectBudget = new EffectLimiter();
