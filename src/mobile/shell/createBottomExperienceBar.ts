import { createElement } from '../../ui/kit/createElement';
import { installSheet } from '../kit/installSheet';
import { setAttribute, setStyle, setText } from '../kit/writeChanges';
import styles from './experienceBar.css?raw';
import { fillOfSegment, SEGMENT_COUNT } from './statusTexts';

export interface ExperiencePaint {
    readonly percentage: number;
    /** False at the highest level, where no more experience can be gained. */
    readonly available: boolean;
    readonly level: number;
}

export interface ExperienceBar {
    readonly element: HTMLElement;
    paint(kind: 'bexp' | 'jexp', paint: ExperiencePaint): void;
}

function createSide(kind: string, word: string, label: string) {
    const fills = Array.from({ length: SEGMENT_COUNT }, () => createElement('i'));
    const range = { 'aria-valuemin': 0, 'aria-valuemax': 100 };
    const track = createElement(
        'div',
        { className: 'hvl-exp-segments', role: 'progressbar', label, attributes: range },
        ...fills.map((fill) => createElement('span', {}, fill)),
    );
    const caption = createElement('span', { className: 'hvl-exp-label' });
    const levelText = createElement('span');
    const parts = kind === 'bexp' ? [caption, track] : [track, caption];

    function paint({ percentage, available, level }: ExperiencePaint): void {
        const shown = available ? percentage : 100;
        const share = `${shown.toFixed(1)}%`;
        setText(caption, `${word} ${available ? share : 'MAX'}`);
        setText(levelText, `${word} LV ${level}`);
        setAttribute(track, 'aria-valuenow', shown);
        setAttribute(track, 'aria-valuetext', available ? share : 'Maximum level');
        for (const [segment, fill] of fills.entries()) setStyle(fill, 'width', `${fillOfSegment(shown, segment)}%`);
    }
    return { element: createElement('div', { className: `hvl-exp-side hvl-exp-${kind}` }, ...parts), levelText, paint };
}

/** Adds the experience bar at the bottom of the screen. It is hidden at first. */
export function createBottomExperienceBar(): ExperienceBar {
    installSheet(document, 'hvl-bottom-experience-style', styles);
    const sides = {
        bexp: createSide('bexp', 'BASE', 'Base experience'),
        jexp: createSide('jexp', 'JOB', 'Job experience'),
    };
    const element = createElement(
        'section',
        { id: 'hvl-bottom-experience', label: 'Base and job experience', hidden: true },
        sides.bexp.element,
        createElement('div', { className: 'hvl-exp-levels' }, sides.bexp.levelText, sides.jexp.levelText),
        sides.jexp.element,
    );
    document.body.append(element);
    return { element, paint: (kind, paint) => sides[kind].paint(paint) };
}
