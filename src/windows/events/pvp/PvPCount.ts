/*
 * Draws the player's rank and the number of fighters in a sprite font, and plays a sound when that
 * number grows. The last values are kept in `place` to tell repeats and outdated draws apart.
 */
import { Sound } from '../../../renderer/audio/Sound';
import { UIManager } from '../../../ui/window/UIManager';
import { PvPDisplay } from './PvPDisplay';
import { placeRanking } from './pvpGlyphs';

const STYLES = ':host { right: 0; bottom: 0; width: 240px; height: 96px; }';

interface Ranking {
    readonly ranking: number;
    readonly total: number;
}

const NO_RANKING: Ranking = { ranking: 0, total: 0 };

class PvPCountWindow extends PvPDisplay {
    private place = NO_RANKING;

    override render(): string {
        return '<canvas width="240" height="96"></canvas>';
    }

    override onRemove(): void {
        this.place = NO_RANKING;
        this.clear(this.query('canvas'));
    }

    setData({ ranking, total }: Ranking): void {
        // A repeated report causes neither a sound nor a redraw.
        if (ranking === this.place.ranking && total === this.place.total) return;
        // The total starts at 0, so the first report of a positive total sounds too.
        if (total > this.place.total) void Sound.play('effect/number_change.wav');
        const place = { ranking, total };
        this.place = place;
        this.withSprite('rankfont', (font) => {
            // The font may arrive after newer values or after removal. Each call makes its own
            // object, so the identity check lets only the latest draw.
            if (this.place === place) this.write(this.query('canvas'), font, placeRanking(ranking, total));
        });
    }
}

/** The player's place among those who fight on the map. */
export const PvPCount = UIManager.addComponent(new PvPCountWindow('PvPCount', STYLES));
