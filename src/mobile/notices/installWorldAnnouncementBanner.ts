import megaphone from 'lucide-static/icons/megaphone.svg?raw';
import { after } from '../../core/after';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { stripColorCodes } from '../../core/text/formatText';
import { createElement } from '../../ui/kit/createElement';
import { Announce } from '../../windows/chat/Announce';
import { MapName } from '../../windows/navigation/MapName/MapName';
import { createDrawing } from '../kit/HudLineIcons';
import { installSheet } from '../kit/installSheet';
import styles from './announcementBanner.css?raw';
import { joinNoticeColumn } from './joinNoticeColumn';

const SHOW_MS = 7000;
const MAX_WAITING = 30;
/** A text with more letters than this is written smaller. */
const LONG_TEXT = 80;

/**
 * Shows the server's announcements in a banner, one after the other. They wait while the name of a new map is shown,
 * since a phone has no room for both.
 */
export function installWorldAnnouncementBanner(): void {
    if (!installSheet(document, 'hvl-announcement-style', styles)) return;
    const waiting: string[] = [];
    const line = createElement('span');
    const badge = createElement('small');
    const banner = createElement(
        'div',
        { className: 'hvl-world-announcement', role: 'status', hidden: true, attributes: { 'aria-live': 'polite' } },
        createDrawing(megaphone),
        line,
        badge,
    );
    document.body.append(banner);
    joinNoticeColumn('announcement', banner);

    const showCount = () => {
        badge.textContent = waiting.length > 0 ? `+${waiting.length}` : '';
    };
    let stopTimer = () => {};
    const showNext = () => {
        stopTimer();
        const text = Session.Playing && !MapName.isShown ? waiting.shift() : undefined;
        banner.hidden = text === undefined;
        if (text === undefined) return;
        line.textContent = text;
        banner.classList.toggle('is-long', text.includes('\n') || text.length > LONG_TEXT);
        showCount();
        stopTimer = after(SHOW_MS, spans.stay.bind(showNext));
    };
    MapName.onShown(() => {
        if (!banner.hidden) waiting.unshift(line.textContent);
        showNext();
    });
    MapName.onHidden(() => banner.hidden && showNext());
    spans.stay.onEnd(() => {
        waiting.length = 0;
        banner.hidden = true;
    });
    Announce.presenter = (text) => {
        if (!Session.Playing) return false;
        const clean = stripColorCodes(text).replaceAll('\0', '').trim();
        if (!clean) return true;
        if (waiting.push(clean) > MAX_WAITING) waiting.shift();
        if (banner.hidden) showNext();
        else showCount();
        return true;
    };
}
