import { beforeAll, beforeEach, expect, test } from 'vitest';
import { useHandlers } from '../../../tools/testing/useHandlers';
import { setScreen, tap } from '../../../tools/testing/useSampleGame';
import { MobileUI } from '../../controls/touch/MobileUI/MobileUI';
import { Session } from '../../core/state/Session';
import { spans } from '../../core/state/spans';
import { WhisperHandlers } from '../../engine/handlers/social/WhisperHandlers';
import { WhisperBox } from '../../windows/chat/WhisperBox/WhisperBox';
import { installOnlineTouchControls } from '../hud/installOnlineTouchControls';
import { installSocialButtons } from './installSocialButtons';

useHandlers([]);

const texts = (selector: string) => MobileUI.queryAll(selector).map(({ textContent }) => textContent);
const button = (text: string) =>
    MobileUI.queryAll('.touch-dialog button').find(({ textContent }) => textContent === text)!;
const whisper = (name: string, text: string, dir = 'in') =>
    window.dispatchEvent(new CustomEvent('hvl-whisper', { detail: { name, text, dir } }));
const findField = () => MobileUI.query<HTMLInputElement>('.hvl-msg-input');

function write(text: string): void {
    findField().value = text;
    findField().dispatchEvent(new Event('input'));
}

beforeAll(() => {
    installSocialButtons({ openEmotes() {} });
    installOnlineTouchControls();
});

beforeEach(async () => {
    await setScreen(844, 390);
    Object.assign(Session, { Playing: true, GID: 7 });
    MobileUI.append();
});

test('whispers are counted until they are read, and a new one leaves a half-typed answer alone', async () => {
    const sent: string[][] = [];
    WhisperBox.onRequestTalk = (...talk) => void sent.push(talk);
    for (let i = 0; i < 41; i++) whisper(`Ash${i}`, 'hello');
    whisper('<i>Fern', 'Are you <b>there</b>?');
    expect(texts('#mobile-messages-toggle .hvl-badge')).toEqual(['9+']);
    await tap(MobileUI.query('#mobile-messages-toggle'));
    const names = texts('.hvl-msg-person b');
    expect([names.length, names[0], names.at(-1)]).toEqual([40, '<i>Fern', 'Ash2']);
    MobileUI.query('.hvl-msg-person').click();
    write(' yes ');
    whisper('<i>Fern', 'hello', 'error');
    whisper('<i>Fern', 'again');
    expect(texts('.hvl-msg-line')).toEqual(['Are you <b>there</b>?', 'Message not delivered. "hello"', 'again']);
    expect(MobileUI.query('.hvl-msg-person .hvl-badge').hidden).toBe(true);
    await tap(button('Send'));
    await expect.poll(() => sent).toEqual([['<i>Fern', 'yes']]);
});

test('a whisper that was read in its own window counts no longer, and a shown conversation needs no window', async () => {
    Session.AID = 10; // has no whispers yet
    const unread = () => texts('#mobile-messages-toggle .hvl-badge');
    for (const name of ['Hazel', 'Wren']) whisper(name, 'hello');
    WhisperBox.show('Hazel').hide();
    expect(unread()).toEqual(['1']);
    await tap(MobileUI.query('#mobile-messages-toggle'));
    MobileUI.query('.hvl-msg-person').click();
    const partners = () => ['Hazel', 'Wren'].filter((name) => WhisperHandlers.isShownElsewhere(name));
    expect([unread(), partners()]).toEqual([['0'], ['Wren']]);
    await tap(button('Close'));
    expect(partners()).toEqual([]);
});

test('a half-typed message stays with its partner', async () => {
    Session.AID = 11; // has no whispers yet
    for (const name of ['Hazel', 'Wren']) whisper(name, 'hello');
    await tap(MobileUI.query('#mobile-messages-toggle'));
    const drafts = ['Hazel', 'Wren', 'Hazel'].map((name, visit) => {
        MobileUI.queryAll('.hvl-msg-person')
            .find(({ textContent }) => textContent.startsWith(name))
            ?.click();
        if (visit === 0) write('between us');
        return findField().value;
    });
    expect(drafts).toEqual(['between us', '', 'between us']);
});

test('each account sees only its own whispers, also after a change of account', () => {
    const enterAs = (AID: number) => {
        spans.account.end();
        Object.assign(Session, { AID, Playing: true });
        MobileUI.append();
        const unread = MobileUI.query('#mobile-messages-toggle .hvl-badge').textContent;
        MobileUI.query('#mobile-messages-toggle').click();
        return [unread, ...texts('.hvl-msg-person b'), MobileUI.query('.hvl-msg-head').textContent];
    };
    enterAs(11);
    whisper('Hazel', 'Only for you');
    MobileUI.query('.hvl-msg-person').click();
    whisper('Wren', 'Are you there?');
    write('half a secret');
    MobileUI.query('.hvl-msg-person').click();
    expect(enterAs(12)).toEqual(['0', '']);
    for (const name of ['Wren', 'Hazel']) {
        whisper(name, 'hello');
        MobileUI.query('.hvl-msg-person').click();
        expect(findField().value).toBe('');
    }
    expect(enterAs(11)).toEqual(['0', 'Wren', 'Hazel', '']);
});
