import { after } from '../../../core/after';
import { groupThousands } from '../../../core/text/formatText';
import { StatusParameter } from '../../../db/tables/world/StatusParameter';
import { createElement } from '../../../ui/kit/createElement';

/** Gains within this time are shown together, since base and job experience for one monster come in two packets. */
const GATHER_MS = 120;
const SHOW_MS = 1700;

const LINES = [
    { varID: StatusParameter.EXP, className: 'b', name: 'Base' },
    { varID: StatusParameter.JOBEXP, className: 'j', name: 'Job' },
] as const;

/** Shows the experience just gained, as a text that rises over the map. */
export class ExperiencePopup {
    readonly element = createElement('div', { className: 'hvl-exp-pop', role: 'status', hidden: true });
    /**
     * Gains that aren't shown yet, by the packet's `varID`. While there are any, a timer is running that shows them.
     */
    private readonly sums = new Map<number, number>();
    private stopHiding: (() => void) | undefined;

    add(varID: number, amount: number): void {
        if (!(amount > 0) || !LINES.some((line) => line.varID === varID)) return;
        if (this.sums.size === 0) after(GATHER_MS, () => this.flush());
        this.sums.set(varID, (this.sums.get(varID) ?? 0) + amount);
    }

    private flush(): void {
        const { element, sums } = this;
        const lines = LINES.flatMap(({ varID, className, name }) => {
            const sum = sums.get(varID);
            return sum ? createElement('span', { className, text: `${name} EXP +${groupThousands(sum)}` }) : [];
        });
        sums.clear();
        element.replaceChildren(...lines);
        element.hidden = false;
        element.classList.add('go');
        for (const rise of element.getAnimations()) rise.currentTime = 0;
        this.stopHiding?.();
        this.stopHiding = after(SHOW_MS, () => element.toggleAttribute('hidden', true));
    }
}
