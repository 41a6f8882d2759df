/*
 * Shows the rewards of the pass as a row of columns that scrolls sideways, one column per level
 * with a free and a VIP card. Each factory returns its element and a `draw` function, and drawing
 * passes from the strip to the columns to the cards. A tap sends the card's details to the `tell`
 * callback.
 */
import type { PassRewardRow } from '../../../player/chat/readServiceReply';
import { createButton, createElement } from '../../../ui/kit/createElement';
import { showIcon } from '../../kit/showIcon';
import { setAttribute, setHidden, setText } from '../../kit/writeChanges';
import { makeSwipeSurface } from '../../restyle/swipeScroll';
import { describeItem } from '../describeItem';
import { describeReward, type PassState, type PassTrack } from './passState';

type Tell = (details: string) => void;

function createCard(level: number, track: PassTrack, tell: Tell) {
    // Rewritten by each drawing. The click handler reads it at the time of the tap, so it tells
    // the newest text although it was created only once.
    let details = '';
    const icon = createElement('img');
    const count = createElement('b');
    const caption = createElement('span', { className: 'hvl-bp-state' });
    const element = createButton('', () => tell(details), { data: { level, track } });
    element.append(icon, count, caption);

    function draw(state: PassState, itemId: number, amount: number): void {
        const item = describeItem(itemId);
        const { mark, text } = describeReward(state, level, track);
        const title = `${item.name} ×${amount}`;
        details = `Lv. ${level} · ${title} · ${text}`;
        showIcon(icon, item.icon);
        setText(count, `×${amount}`);
        setText(caption, text);
        // Replaces the whole class, so the mark of the previous state disappears without being
        // removed by name.
        setAttribute(element, 'class', `hvl-bp-card ${mark}`);
        setAttribute(element, 'title', title);
        setAttribute(element, 'aria-label', `Level ${level}, ${track}: ${title}. ${text}. Tap for details.`);
    }
    return { element, draw };
}

function createColumn(level: number, tell: Tell) {
    const [free, vip] = [createCard(level, 'free', tell), createCard(level, 'vip', tell)];
    const heading = createElement('strong', { text: `Lv. ${level}` });
    const element = createElement('div', { className: 'hvl-bp-level' }, heading, free.element, vip.element);

    function draw(state: PassState, [freeItemId, freeAmount, vipItemId, vipAmount]: PassRewardRow): void {
        // Levels above the season's maximum are hidden, not removed. With a maximum of 30, the
        // column of level 31 stays in the list and returns if the maximum rises.
        setHidden(element, level > state.max);
        free.draw(state, freeItemId, freeAmount);
        vip.draw(state, vipItemId, vipAmount);
    }
    return { element, draw };
}

/**
 * Creates the list of free and VIP rewards by level. Its cards are updated in place, so that the list keeps its scroll
 * position.
 */
export function createLevelStrip(tell: Tell) {
    const columns: ReturnType<typeof createColumn>[] = [];
    const element = createElement('div', {
        className: 'hvl-bp-scroll',
        role: 'group',
        label: 'Battle Pass reward levels. Swipe left or right.',
        attributes: { tabindex: 0 },
    });
    makeSwipeSurface(element, { axis: 'x', allowButtons: true });

    function draw(state: PassState, rows: readonly PassRewardRow[]): void {
        for (const [index, row] of rows.entries()) {
            // A row's position gives its level: index 0 is level 1. Missing columns are created in
            // ascending order, so appending keeps them sorted.
            if (!columns[index]) {
                columns[index] = createColumn(index + 1, tell);
                element.append(columns[index].element);
            }
            columns[index].draw(state, row);
        }
    }
    return { element, draw };
}
