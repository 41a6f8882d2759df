import type { PacketWriter } from '../PacketWriter';
import type { Player } from '../world/Player';

/** Writes an entry of the character list: 175 bytes for the latest client date, 155 for 2018 and 106 for 2003. */
export function writeCharacter(w: PacketWriter, character: Player): PacketWriter {
    const { clientDate } = character.world.settings;
    const { look, deletableAt } = character;
    const [isRecent, isLatest] = [clientDate >= 20_170_830, clientDate >= 20_211_103];
    const experience = (value: number) => (isRecent ? w.u64(value) : w.u32(value));
    const life = (value: number) => (isLatest ? w.u64(value) : isRecent ? w.u32(value) : w.u16(value));
    const spirit = (value: number) => (isLatest ? w.u64(value) : w.u16(value));
    w.u32(character.characterId);
    experience(character.exp).u32(character.zeny);
    experience(character.jobExp).u32(character.jobLevel);
    w.u32(look.bodyState).u32(look.healthState).u32(look.effectState).u32(look.virtue).u32(0);
    w.u16(character.statPoints);
    life(character.hp);
    life(character.maxHp);
    spirit(character.sp);
    spirit(character.maxSp);
    w.u16(character.speed).u16(character.job).u16(look.hair);
    if (isRecent) w.u16(look.body);
    w.u16(look.weapon).u16(character.level).u16(character.skillPoints);
    w.u16(look.lowerHead).u16(look.shield).u16(look.upperHead).u16(look.middleHead);
    w.u16(look.hairColour).u16(look.clothesColour);
    w.text(character.name, 24);
    w.bytes([character.str, character.agi, character.vit, character.int, character.dex, character.luk]);
    if (!isRecent) return w.u16(character.slot);
    w.u8(character.slot).u8(look.hairColour).u16(0); // never renamed
    w.text(`${character.map}.gat`, 16);
    // The seconds until the character can be deleted. 0 would mean that no deletion was requested.
    w.u32(deletableAt === undefined ? 0 : Math.max(1, Math.ceil((deletableAt - character.world.tick) / 1000)));
    return w.u32(look.robe).zeros(8).u8(character.sex); // no moves or renames left
}
