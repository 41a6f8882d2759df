import { getPageElement } from './getPageElement';

const TITLE = 'Loading game…';

function show(title: string, detail: string, isBusy: boolean): void {
    const page = getPageElement('loading');
    getPageElement('loading-text').textContent = title;
    getPageElement('loading-detail').textContent = detail;
    page.classList.toggle('failed', !isBusy);
    page.hidden = false;
}

/** The page that covers everything while a game starts. It also shows why a start has failed. */
export const LoadingPage = {
    show: () => show(TITLE, '', true),

    fail: (title: string, detail: string) => show(title, detail, false),

    /** Changes the text while the spinner goes on. */
    tell: (title: string, detail: string) => show(title, detail, true),

    setDetail(text: string): void {
        getPageElement('loading-detail').textContent = text;
    },

    hide(): void {
        getPageElement('loading').hidden = true;
    },
};
