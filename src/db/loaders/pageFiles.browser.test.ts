/*
 * Runs the XML and font loaders in a browser, since they need `DOMParser`, `FileReader` and real
 * style sheets. The replaced `Client.loadFile` looks up each path in `files` and reports a path
 * without an entry as missing.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Client } from '../../core/files/Client';
import { loadFontFromClient } from './loadFontFromClient';
import { loadXmlFile } from './loadXmlFile';

/**
 * This isn't emptied between tests, so a file stays available once it is set.
 */
const files: Record<string, Uint8Array | undefined> = {};
const encode = (text: string) => new TextEncoder().encode(text);

beforeEach(() => {
    for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
    vi.spyOn(Client, 'loadFile').mockImplementation((path, onload, onerror) => {
        const bytes = files[path];
        if (bytes) onload?.(bytes as never);
        else onerror?.('missing');
        return undefined;
    });
});
afterEach(() => vi.restoreAllMocks());

test('an XML file is read in spite of characters before its start, and a broken one also ends the loading', async () => {
    const onDocument = vi.fn();
    // An XML declaration is allowed only at the very start, so the parser would reject this text
    // if the mark before it stayed.
    files['pets.xml'] = encode('\ufeff<?xml version="1.0"?>\n<a><b>1</b></a>');
    await loadXmlFile('pets.xml', onDocument);
    expect(onDocument).toHaveBeenCalledWith({ a: { b: '1' } });
    files['pets.xml'] = encode('<a><b>1</a>');
    // Returning from this `await` is the check: the test would time out if broken XML left the
    // promise open.
    await loadXmlFile('pets.xml', onDocument);
});

const countFontStyles = () =>
    [...document.querySelectorAll('style')].filter((style) => style.textContent?.includes('SCDream')).length;

test('the font is installed once, and only when both files exist', async () => {
    files['fonts/SCDream6.otf'] = encode('light');
    await loadFontFromClient('fonts/');
    // The other file is still missing, so nothing may be installed yet.
    expect(countFontStyles()).toBe(0);
    files['fonts/SCDream4.otf'] = encode('bold');
    await loadFontFromClient('fonts/');
    await loadFontFromClient('fonts/');
    expect(countFontStyles()).toBe(1);
    const rules = [...document.styleSheets].flatMap((sheet) => [...sheet.cssRules]);
    // Four light and two bold weights make six rules; a leftover element from the first successful
    // call would make it twelve.
    expect(rules.filter((rule) => rule instanceof CSSFontFaceRule)).toHaveLength(6);
});
