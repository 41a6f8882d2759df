import { expect, test } from 'vitest';
import type { PracticeSettings } from '../../practice-server/settings';
import { Stage } from './Stage';

/** Declares a test that is played in the built app. One that breaks off leaves a screenshot of every screen. */
export function story(title: string, play: (stage: Stage) => Promise<void>, settings?: Partial<PracticeSettings>) {
    test(title, async ({ onTestFinished }) => {
        const stage = new Stage(settings);
        onTestFinished(() => stage.close(), 60_000);
        await stage.open();
        try {
            await play(stage);
        } catch (error) {
            const shots = stage.visitors.map((visitor, i) => visitor.shoot(`failed-${title}-${i + 1}`).catch(String));
            console.error(`Last seen: ${(await Promise.all(shots)).join(', ')}`);
            throw error;
        } finally {
            expect.soft(await stage.listFaults(), 'what went wrong meanwhile').toEqual([]);
        }
    });
}
