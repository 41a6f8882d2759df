import { SCREENS, Stage } from './Stage';
import { setup } from './setUpStories';

// A quick look at the game: npx tsx tools/stories/helper/look.ts [screen ...]

const tearDown = setup();
const stage = new Stage({ wildlife: true });
const asked = Object.entries(SCREENS).filter(([name]) => process.argv.includes(name));
try {
    await stage.open();
    for (const [name, screen] of asked.length > 0 ? asked : [['desktop', SCREENS.desktop] as const]) {
        const visitor = await stage.visit({ screen, graphics: { quality: 100 } });
        await visitor.play(stage.world.player('Rowan')).catch((error) => console.error(error));
        console.log(await visitor.shoot(`look-${name}`), await stage.listFaults());
        await visitor.page.close();
    }
} finally {
    await stage.close();
    tearDown();
}
