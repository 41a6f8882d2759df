import { keepFromMap } from '../../controls/touch/keepFromMap';
import { groupThousands } from '../../core/text/formatText';
import { JobNameTable } from '../../db/tables/jobs/JobNameTable';
import { character, type Figures, type Measure } from '../../player/status/character';
import { describeMeans, isHeavy, listMeans, type Means } from '../../player/status/listMeans';
import { createElement } from '../../ui/kit/createElement';
import { oncePerFrame } from '../../ui/kit/oncePerFrame';
import type { BasicInfoV4 } from '../../windows/status/BasicInfo/BasicInfo';
import { everyWhileVisible } from '../kit/everyWhileVisible';
import { toCssPicture } from '../kit/HudPictures';
import { installSheet } from '../kit/installSheet';
import { setAttribute, setStyle, setText } from '../kit/writeChanges';
import type { ExperienceBar } from './createBottomExperienceBar';
import portraitFrame from './portraitFrame.svg?raw';
import { StatusPortrait } from './StatusPortrait';
import statusBanner from './statusBanner.svg?raw';
import styles from './statusCard.css?raw';
import { describeExperience, describeGauge, formatShortNumber } from './statusTexts';

const PORTRAIT_MS = 500;

export type StatusWindow = typeof BasicInfoV4;

function createGauge(word: 'HP' | 'SP') {
    const fill = createElement('i');
    const numbers = document.createTextNode('');
    const element = createElement(
        'div',
        { className: `wo-gauge wo-${word.toLowerCase()}`, role: 'meter', label: word },
        fill,
        createElement('span', {}, createElement('b', { text: word }), numbers),
    );
    element.ariaValueMin = '0';

    function show(points: Measure): void {
        const { percent, text, isLow, now, max } = describeGauge(points);
        setStyle(fill, 'width', `${Number(percent.toFixed(1))}%`);
        setText(numbers, text);
        setAttribute(element, 'aria-valuemax', max);
        setAttribute(element, 'aria-valuenow', now);
        element.classList.toggle('wo-low', isLow && word === 'HP');
    }
    return { element, show };
}

/** Shows a number in short, after the first letter of its label. */
function showShortNumber(element: HTMLElement, { label, value }: Pick<Means, 'label' | 'value'>): void {
    setText(element, `${label.charAt(0)} ${formatShortNumber(value)}`);
    setAttribute(element, 'title', `${groupThousands(value)} ${label.toLowerCase()}`);
    setAttribute(element, 'aria-label', `${label}: ${groupThousands(value)}`);
}

/** One of the numbers in the card's last line. */
function createMeans({ key, label, max }: Means) {
    const element = createElement('span', { className: key });
    if (max === undefined) return { element, show: (means: Means) => showShortNumber(element, means) };
    const load = document.createTextNode('');
    element.append(createElement('span', { className: 'word', text: `${label} ` }), load);

    function show(means: Means): void {
        const text = describeMeans(means);
        setText(load, text);
        setAttribute(element, 'title', `${label} ${text}`);
        element.classList.toggle('wo-heavy', isHeavy(means));
    }
    return { element, show };
}

function createMainBlock(hasAp: boolean) {
    const name = createElement('b');
    const ap = createElement('span', { className: 'wo-ap' });
    const gauges = { hp: createGauge('HP'), sp: createGauge('SP') };
    const job = createElement('div', { className: 'wo-job-line' });
    const [base, jobProgress] = ['base-progress', 'job-progress'].map((className) =>
        createElement('span', { className }),
    );
    const means = listMeans(character.figures).map(createMeans);
    const element = createElement(
        'div',
        { className: 'wo-status-main' },
        createElement('div', { className: 'wo-identity' }, name, hasAp && ap),
        gauges.hp.element,
        gauges.sp.element,
        job,
        createElement('div', { className: 'wo-status-exps' }, base, jobProgress),
        createElement('footer', { className: 'wo-status-footer' }, ...means.map((one) => one.element)),
    );

    function show(figures: Figures): void {
        setText(name, figures.name);
        setText(ap, `AP ${describeGauge(figures.ap).text}`);
        setText(job, `${JobNameTable[figures.job] ?? ''} · Job Lv. ${figures.jlvl || 1}`);
        gauges.hp.show(figures.hp);
        gauges.sp.show(figures.sp);
        setText(base, `EXP ${toProgressText(figures.bexp)}`);
        setText(jobProgress, `JOB ${toProgressText(figures.jexp)}`);
        for (const [i, now] of listMeans(figures).entries()) means[i].show(now);
    }
    return { element, show };
}

function toProgressText(experience: Measure): string {
    const { percentage, available } = describeExperience(experience);
    return available ? `${percentage}%` : 'MAX';
}

/** Adds the player's money as a short number to the window's small view. */
function installMobileZeny(status: StatusWindow): void {
    const line = status.query('.small .line3');
    const zeny = createElement('span', { className: 'mobile-zeny' });
    line.append(createElement('span', { className: 'mobile-vitals' }, ...line.childNodes), zeny);
    const show = (value: number) => showShortNumber(zeny, { label: 'Zeny', value });
    show(character.figures.zeny);
    character.onChange(({ zeny: amount }) => amount !== undefined && show(amount));
}

/** Turns a layout of the status window into the status card. While it is shown, it also updates the experience bar. */
export function installStatusCard(status: StatusWindow, bar: ExperienceBar): void {
    const root = status.getRoot();
    if (!root || !installSheet(root, 'hvl-readable-status', styles)) return;
    installMobileZeny(status);
    const portrait = new StatusPortrait();
    const main = createMainBlock(status.hasApBar);
    const card = createElement(
        'section',
        { className: 'wo-status', label: 'Character status' },
        createElement('div', { className: 'wo-portrait' }, portrait.canvas),
        main.element,
    );
    card.style.setProperty('--reference-status-back', toCssPicture(statusBanner));
    card.style.setProperty('--reference-status-front', toCssPicture(portraitFrame));
    status.query('.basic-info').append(keepFromMap(card));
    for (const [id, text] of Object.entries({ btn_open: 'Menu ▾', btn_close: 'Menu ▴' })) {
        Object.assign(status.query(`#${id}`), { textContent: text, ariaLabel: text });
    }

    const refresh = () => {
        const { figures } = character;
        if (!status.isShown) return;
        main.show(figures);
        bar.paint('bexp', { ...describeExperience(figures.bexp), level: figures.blvl || 1 });
        bar.paint('jexp', { ...describeExperience(figures.jexp), level: figures.jlvl || 1 });
    };
    character.onChange(oncePerFrame(refresh));
    status.onShown(() => {
        refresh();
        status.whileShown.add(everyWhileVisible(PORTRAIT_MS, portrait.refresh));
    });
}
