import { packet } from '../../../practice-server/PacketWriter';
import { smithy } from '../../../practice-server/subjects/items/smithy';
import { type Deeds, FIRST_BOX_BUTTON } from './Deed';

const [APPLE, DOWN, BREAD_KNIFE, CARVING_KNIFE, CARD] = [512, 909, 1201, 1204, 4001];
const [WHETSTONE, PRESS, POLISHING_KIT] = [23_101, 23_102, 23_103];

export const craftingDeeds: Deeds = {
    refinement: {
        ids: [0x0aa3, 0x0188],
        async prepare(hand) {
            const { open, luck } = hand.world.use(smithy);
            const knife = hand.player.give(BREAD_KNIFE);
            luck.push(true);
            open.refining(hand.player);
            await hand.visitor.page.locator('#Refine .mat_0').waitFor();
            await hand.visitor.read(({ Refine, bag }, index) => {
                Refine.onRequestItemRefine(bag.carried.get(index)!);
            }, knife?.index ?? 0);
            await hand.press('#Refine .mat_0 .icon');
        },
        buttons: ['#Refine .refine_enabled'],
        close: '#Refine .cancel',
    },
    grading: {
        ids: [0x0b5b, 0x0b5d],
        async prepare(hand) {
            const { open, luck } = hand.world.use(smithy);
            const knife = hand.player.give(CARVING_KNIFE);
            luck.push(true);
            open.grading(hand.player);
            await hand.visitor.page.locator('#EnchantGrade .start_grade').waitFor();
            await hand.visitor.read(({ EnchantGrade, bag }, index) => {
                EnchantGrade.onRequestItemEnchantGrade(bag.carried.get(index)!);
            }, knife?.index ?? 0);
            // This presses the material and not its slot, because the slot appears earlier.
            await hand.press('#EnchantGrade .material_slot1 > *');
        },
        buttons: ['#EnchantGrade .start_grade', FIRST_BOX_BUTTON],
        close: '#EnchantGrade .big_close_btn',
    },
    enchantment: {
        ids: [0x0b9c, 0x0b9f],
        async prepare(hand) {
            hand.player.give(CARVING_KNIFE);
            hand.world.use(smithy).open.enchanting(hand.player);
            const choices = [
                '.entry:has-text("Carving") >> nth=-1',
                '[data-action="perfect"]',
                '.entry:has-text("Wit")',
            ];
            await hand.press(...choices.map((choice) => `#Enchant ${choice}`));
        },
        buttons: ['#Enchant .action_button'],
        close: '#Enchant .close',
    },
    reform: {
        ids: [0x0b91, 0x0b92],
        async prepare(hand) {
            const { player } = hand;
            const knife = player.give(BREAD_KNIFE);
            for (const id of [DOWN, APPLE, WHETSTONE]) player.give(id, 2);
            player.send(packet(0x0b8f, 6).u32(WHETSTONE));
            await hand.press(`#ItemReform .item[data-index="${knife?.index}"]`);
        },
        buttons: ['#ItemReform .reform_enabled'],
        close: '#ItemReform .cancel',
    },
    upgrade: {
        ids: [0x0ab6, 0x0ab7],
        async prepare(hand) {
            for (const id of [BREAD_KNIFE, POLISHING_KIT]) hand.player.give(id);
            hand.player.send(packet(0x0ab4, 6).u32(POLISHING_KIT));
            await hand.press('#LaphineUpg .available_mat_list .item', '#LaphineUpg .submit_button_enabled');
        },
        buttons: ['#LaphineUpg .make_enabled'],
        close: '#LaphineUpg [data-close]',
    },
    synthesis: {
        ids: [0x0a4f, 0x0a50],
        async prepare(hand) {
            hand.player.give(PRESS);
            for (const id of [DOWN, APPLE]) hand.player.give(id, 6);
            hand.player.send(packet(0x0a4e, 6).u32(PRESS));
            const rows = hand.visitor.page.locator('#LaphineSys .available_mat_list .item');
            for (const name of ['Apple', 'Down'])
                await rows.filter({ hasText: name }).first().dispatchEvent('dblclick');
        },
        buttons: ['#LaphineSys .make_enabled'],
        close: '#LaphineSys [data-close]',
    },
    'setting of a card': {
        ids: [0x017c, 0x017d],
        async prepare({ visitor, player }) {
            player.give(BREAD_KNIFE);
            const card = player.give(CARD);
            await visitor.until(({ bag }, index) => bag.carried.get(index), card?.index ?? 0);
            await visitor.read(({ Inventory, bag }, index) => {
                Inventory.useItem(bag.carried.get(index)!);
            }, card?.index ?? 0);
            await visitor.page.locator('#ItemSelection .ok').waitFor();
        },
        buttons: ['#ItemSelection .ok'],
        needsAnswer: true,
    },
};
