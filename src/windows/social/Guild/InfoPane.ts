/*
 * Fills the first tab of the guild window by writing text into elements found through their
 * data-value attribute and by drawing a small chart on a canvas. show and showCounts both end in
 * write and both set the online figure, so the one that runs last decides it. The two relation
 * lists are rebuilt whole on each call, and an entry's context menu sends the request that ends
 * that relation. No guild data is kept here; the pane holds only the window it queries.
 */
import { getMessage } from '../../../db/lookups/messages';
import { companyRequests } from '../../../player/company/companyRequests';
import type { GuildMember } from '../../../player/company/GuildRoster';
import { type GuildInformation, type GuildRelation, isAlliance } from '../../../player/company/guild';
import { showMenu } from '../../../ui/boxes/ContextMenu/showMenu';
import { createElement } from '../../../ui/kit/createElement';
import type { GuildWindow } from './Guild';
import { readGuildConfig } from './guildConfig';

const HIGHEST_LEVEL = 50;
const ALLIANCE = 0;
const ANTAGONISM = 1;
const END_RELATION_MESSAGE = 351;
/**
 * In canvas pixels. A value of 100 lies 42 pixels from the center, so the mark of 2 pixels still
 * ends at 88, inside the border of the square.
 */
const CHART = { side: 90, center: 44, pixelsPerPoint: 0.42 };

/** The guild window's first tab: figures, emblem, allies and antagonists. */
export class InfoPane {
    private readonly guild: GuildWindow;

    constructor(guild: GuildWindow) {
        this.guild = guild;
    }

    show(info: GuildInformation | undefined): void {
        if (!info) {
            this.clear();
            return;
        }
        // At the highest level the experience is written as 0, and the line gets the class "max".
        const isHighest = info.level >= HIGHEST_LEVEL;
        this.write({
            name: info.guildname,
            level: info.level,
            master: info.masterName,
            online: info.userNum,
            maxMember: info.maxUserNum,
            avglevel: info.userAverageLevel,
            territory: info.manageLand,
            exp: isHighest ? 0 : info.exp,
            tax: info.point,
        });
        this.guild.query('.line.exp').classList.toggle('max', isHighest);
        if (readGuildConfig().showTendency) this.drawTendencyChart(info.honor, info.virtue);
    }

    showCounts(members: readonly GuildMember[]): void {
        this.write({ numMember: members.length, online: members.filter(({ CurrentState }) => CurrentState).length });
    }

    setEmblem(image?: HTMLImageElement): void {
        // Without an image the empty string removes the inline background, so the style sheet
        // applies again.
        this.guild.query('.emblem_container').style.backgroundImage = image ? `url("${image.src}")` : '';
    }

    showRelations(relations: readonly GuildRelation[]): void {
        const fill = (list: string, listed: readonly GuildRelation[]) =>
            this.guild.query(list).replaceChildren(...listed.map((relation) => this.createRelation(relation)));
        fill('.ally_list', relations.filter(isAlliance));
        fill(
            '.hostile_list',
            relations.filter((relation) => !isAlliance(relation)),
        );
    }

    /**
     * The name may come under either spelling. The second is used only when the first is null or
     * undefined, not when it is empty.
     */
    private createRelation({ relation, GDID, guildName, guildname }: GuildRelation): HTMLElement {
        const entry = createElement('div', 'relation', guildName ?? guildname);
        entry.addEventListener('contextmenu', (event) => {
            event.preventDefault();
            // The query covers both lists, so one entry at a time is active among allies and
            // antagonists together.
            for (const other of this.guild.queryAll('.relation')) other.classList.toggle('active', other === entry);
            const end = () => companyRequests.guild.endRelation(GDID, isAlliance({ relation }) ? ALLIANCE : ANTAGONISM);
            showMenu(event, [[getMessage(END_RELATION_MESSAGE), end]]);
        });
        return entry;
    }

    /**
     * Blanks every value first and then writes the three zeros; in the other order the zeros would
     * be blanked too.
     */
    private clear(): void {
        for (const value of this.guild.queryAll('[data-value]')) value.textContent = '';
        this.write({ numMember: 0, maxMember: 0, tax: 0 });
        this.guild.query('.line.exp').classList.remove('max');
        this.drawTendencyChart(0, 0);
    }

    private write(values: Readonly<Record<string, string | number>>): void {
        for (const [name, value] of Object.entries(values)) {
            this.guild.query(`[data-value="${name}"]`).textContent = String(value);
        }
    }

    /**
     * Honor moves the mark to the right and virtue moves it up, which is subtracted because canvas
     * y grows downwards. Honor 30 and virtue -20 give 12.6 and -8.4, cut to 12 and -8, so the mark
     * is at x 56, y 52.
     */
    private drawTendencyChart(honor: number, virtue: number): void {
        const context = this.guild.query<HTMLCanvasElement>('.tendency canvas').getContext('2d');
        if (!context) return;
        const { side, center, pixelsPerPoint } = CHART;
        const fill = (color: string, x: number, y: number, width: number, height: number) => {
            context.fillStyle = color;
            context.fillRect(x, y, width, height);
        };
        // Each fill covers the one before: the blue square is inset by 1 and leaves a gray border,
        // then come the axes, and the mark is last.
        fill('#c8c8c8', 0, 0, side, side);
        fill('#709fed', 1, 1, side - 2, side - 2);
        fill('#4262a5', center, 1, 2, side - 2);
        fill('#4262a5', 1, center, side - 2, 2);
        fill('white', center + Math.trunc(honor * pixelsPerPoint), center - Math.trunc(virtue * pixelsPerPoint), 2, 2);
    }
}
