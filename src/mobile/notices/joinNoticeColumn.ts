import { listen } from '../../core/listen';
import { oncePerFrame } from '../../ui/kit/oncePerFrame';
import { setStyle } from '../kit/writeChanges';

const GAP_PX = 4;

/** What is told over the map, in its order from the top of the screen down. */
const ORDER = ['announcement', 'message', 'map', 'route', 'rank', 'time', 'loot', 'quests'] as const;
type Notice = (typeof ORDER)[number];

const column = new Map<Notice, HTMLElement>();
let watch: ResizeObserver | undefined;

function arrange(): void {
    const notices = ORDER.flatMap((name) => column.get(name) ?? []).filter(({ offsetWidth }) => offsetWidth > 0);
    const boxes = notices.map((notice) => {
        const { left, right, height } = notice.getBoundingClientRect();
        // `offsetTop` is the notice's own place, from which it may have been moved.
        return { notice, left, right, height, top: notice.offsetTop };
    });
    const placed: { left: number; right: number; end: number }[] = [];
    for (const { notice, left, right, height, top } of boxes) {
        const above = placed.filter((other) => other.left < right && other.right > left);
        const down = Math.ceil(Math.max(0, ...above.map(({ end }) => end + GAP_PX - top)));
        placed.push({ left, right, end: top + down + height });
        setStyle(notice, '--down', `${down}px`);
    }
}

const arrangeSoon = oncePerFrame(arrange);

/**
 * Keeps an element clear of the other notices: if those above it reach down to its place, it stands below them. Its
 * style sheet moves it down by `--down`.
 */
export function joinNoticeColumn(name: Notice, element: HTMLElement): void {
    if (!watch) {
        watch = new ResizeObserver(arrangeSoon);
        listen(window, 'resize', arrangeSoon);
    }
    column.set(name, element);
    watch.observe(element);
}
