import type { LookName } from './chooseLook';

/**
 * The looks of effects whose names say nothing about the look, or something wrong. An effect with an empty look only
 * has a sound.
 */
// biome-ignore format: a paragraph for each kind
export const chosenLooks: Readonly<Record<string, LookName | '' | undefined>> = {
    // Blows and hits
    pattack: 'steel smash', bowlingself: 'steel smash', teihit1: 'steel fist', teihit1x: 'soul fist',
    teihit3: 'steel fist', poisonattack: 'poison claws', guidedattack: 'steel arrow', curseattack: 'dark curse',
    darkattack: 'dark claws', petrifyattack: 'earth bind', mentalbreak: 'soul curse', pressure2: 'shield smash',
    aurablade: 'soul boost', tk_counter: 'steel fist', spearbmrself: 'steel thrust', autocounter: 'steel slash',
    dance_blade_atk: 'steel slash', midnight_frenzy: 'dark claws',

    // Missiles
    soulbreaker: 'soul slash', soulbreaker2: 'steel storm', soulbreaker3: 'wind slash', hyousensou: 'ice swarm',
    kouenka: 'fire swarm', pong: 'plant throw', blitzbeat: 'steel claws', rg_coin2: 'gold throw',
    rg_coin3: 'gold throw', rg_coin5: 'gold throw', darkbreath: 'dark beam', throwitem2: 'glass toss',
    throwitem3: 'earth throw', throwitem5: 'glass toss', throwitem6: 'steel toss', throwitem7: 'knife throw',
    throwitem8: 'steel throw', throwitem9: 'knife throw', coldthrow2: 'ice beam', firethrow: 'fire beam',
    crashaxe: 'axe slash', chemical3: 'poison burst', chemical_v3: 'poison burst', chemical_v2: 'poison ball',
    waterball: 'water drain', waterball2: 'water cast',
    spear_projectile: 'steel throw', shield_projectile: 'shield throw', tomahawk_projectile: 'axe toss',
    arrow_shower_projectile: 'steel volley', canon_projectile: 'fire ball', canon1_projectile: 'earth ball',
    canon2_projectile: 'thunder ball', canon3_projectile: 'poison ball', hermit_projectile: 'water ball',
    parasite_projectile: 'plant ball', peach_tree_projectile: 'plant throw', ragged_projectile: 'soul ball',
    stone_shooter_projectile: 'earth throw', tanee_projectile: 'plant ball', wootan_shooter_projectile: 'earth throw',
    mandragora_attack: 'plant spikes', drosera_attack: 'plant spikes', hydra_attack: 'water spikes',
    mavka_attack: 'plant nova', odium_attack: 'dark swarm', entweihen_attack: 'dark spikes',

    // Attacks from above or below
    lord: 'thunder storm', gravitation: 'dark quake', freezed: 'ice nova', icecrash: 'ice burst',
    frostmysty: 'ice vanish', frostdiver2: 'ice spikes', stonecurse: 'earth bind', sandman: 'earth vanish',
    shockwave: 'thunder nova', shockwavehit: 'thunder burst', hyousyouraku: 'ice storm', baku: 'fire storm',
    sprinklesand: 'earth vanish', duststorm: 'earth tornado', crimson_str: 'fire bolt', ign_str: 'fire smash',
    hell_str: 'fire pillar', chainl_str: 'thunder beam', ado_str: 'holy cross', dhowl_str: 'dark nova',
    storm_min: 'ice storm', napalmbeat: 'fire burst', napalmvalcan: 'fire swarm', lightningloader: 'thunder boost',
    vacuum: 'dark tornado', deluge: 'water pillar', ganbantein: 'star nova', ag_climax: 'star storm',
    dragonbreath_water: 'ice beam', so_diamonddust: 'ice storm', em_elemental_buster_fire: 'fire beam',
    em_elemental_buster_water: 'water beam', em_elemental_buster_wind: 'wind beam',
    em_elemental_buster_ground: 'earth beam', em_elemental_buster_poison: 'poison beam',
    bo_acidified_zone_water_atk: 'water nova', bo_acidified_zone_ground_atk: 'earth nova',
    bo_acidified_zone_wind_atk: 'wind nova', bo_acidified_zone_fire_atk: 'fire nova', ss_sekienhou: 'fire beam',
    ss_reiketsuhou: 'ice beam', ss_kinryuuhou: 'gold beam', ss_antenpou: 'dark beam', coldbolt: 'ice bolt',
    firebolt: 'fire bolt', firearrow: 'fire bolt', icearrow: 'ice bolt', cannonspear: 'steel beam',
    wl_summon_atk_fire: 'fire ball',

    // Help
    incagidex: 'wind boost', potion1: 'blood drink', potion2: 'fire drink', potion3: 'star drink',
    potion4: 'holy drink', potion5: 'water drink', potion6: 'plant drink', potion7: 'love eat', potion8: 'ice drink',
    potion_con: 'fire drink', potion_: 'wind drink', potion_berserk2: 'blood drink', slim: 'glass throw',
    slim2: 'glass throw', slim3: 'glass throw', itemfast: 'wind boost', mapae: 'star summon', food01: 'blood eat',
    food02: 'water eat', food03: 'wind eat', food04: 'earth eat', food05: 'star eat', food06: 'love eat',
    itempokjuk: 'star nova', pok_love: 'love nova', pok_white: 'ice nova', pok_valen: 'love nova',
    pok_birth: 'star nova', pok_christmas: 'plant nova', pok_jap: 'fire nova', heal3: 'holy heal', heal4: 'holy heal',
    healsp: 'water heal', exit2: 'holy heal', kaizel: 'soul bless', cooking_ok: 'plant make',
    cooking_fail: 'plant fail', refinefail: 'machine fail', miresult_make_fail: 'machine fail',
    run_make_failure: 'earth fail', run_make_ok: 'star make', miresult_make_ok: 'machine make', pneuma: 'wind field',
    ho_up: 'holy triumph', aqua: 'water bless', magicrod: 'soul guard', steelbody: 'gold guard',
    keeping: 'earth guard', hamicastle: 'earth guard', chemicalprotection: 'glass guard', energycoat: 'soul guard',
    reflectbody: 'ice guard', milshield_str: 'shield orbit', repairweapon: 'gold make', nc_repair: 'machine make',
    devotion: 'holy link', stin: 'soul swarm', stin2: 'soul swarm', stin3: 'holy bolt', stin4: 'wind burst',
    heartasura: 'love song', soulburn: 'soul drain', energydrain2: 'blood absorb',
    secra2: 'water song', perfection: 'steel boost', dance1: 'love song', dance2: 'love song',
    spr_plant5: 'plant song', spr_plant6: 'soul song', spr_plant7: 'earth song', spr_plant8: 'fire song',
    spr_plant3: 'poison nova', spr_plant4: 'blood drain', spr_plant9: 'plant spikes', spr_plant2: 'plant summon',
    spr_plant10: 'soul nova', peong: 'steel boost', chimto: 'soul boost', memorize: 'paper boost',
    jumpbody: 'wind boost', homuncasting: 'love summon', loud: 'fire song', m01: 'star guard', m03: 'soul guard',
    m04: 'star guard', m05: 'star guard', m06: 'star guard', m07: 'star guard', all_full_throttle: 'fire boost',
    rk_luxanima: 'soul boost', ab_offertorium: 'holy heal', ab_offertorium_ring: 'holy bless', ancilla: 'holy make',
    wugrider: 'steel boost', sl_assasin: 'soul bless', sl_hunter: 'soul bless', asurabody: 'soul bless',
    sc_reproduce: 'soul boost', rl_d_tail: 'fire arrow', rl_e_chain: 'thunder shots', rl_p_alter: 'holy guard',
    ss_tokedasu: 'dark vanish', ss_shimiru: 'dark vanish', so_elemental_shield: 'thunder boost',
    sj_document: 'paper boost', spinedbody: 'earth bind', pressedbody: 'soul curse', '4waybody': 'soul boost',
    quakebody: 'steel burst', quakebody4: 'steel burst', stopeffect: '', stoprun: '', run: 'earth vanish',
    beginasura: 'soul boost', beginasura1: 'soul boost', beginasura2: 'soul boost', beginasura3: 'soul boost',
    beginasura4: 'soul boost', beginasura5: 'soul boost', beginasura6: 'soul boost', beginasura7: 'soul boost',
    beginasura11: 'fire boost', shrink: 'shield guard', cleartime: 'holy heal', invincibleoff2: 'shield break',
    recognized: 'soul search', linklight: 'soul link', linelink3: 'soul link', linelink2: 'soul link',

    impositio: 'steel bless', suffragium: 'soul bless', aspersio: 'water bless', sanctuary: 'plant bless',
    kyrie: 'holy guard', magnificat: 'star bless', gloria: 'sound bless', assumptio2: 'star guard',
    laulamus_str: 'water boost', lauagnus_str: 'holy boost', signum: 'holy nova', gumgang2: 'soul boost',
    gumgang3: 'steel cast', joblvup: 'water triumph', joblvup50: 'water triumph',

    // Ailments and harm
    intimidate: 'dark vanish', demonstration: 'fire field', blind_s: 'dark vanish', poison_s: 'poison beam',
    freezing_s: 'ice beam', invenom: 'poison claws', poisonreact: 'poison slash', poisonreact2: 'poison slash',
    venomdust: 'poison vanish', venomfog: 'poison vanish', splasher: 'poison nova', venomimpress: 'poison curse',
    striparmor: 'machine break', striphelm: 'gold break', stripshield: 'shield break', steal: 'gold drain',
    hallucinationwalk: 'soul vanish', sl_stun: 'star daze', enervation: 'blood curse', enervation3: 'soul curse',
    enervation4: 'water sleep', enervation5: 'gold curse', enervation6: 'poison curse', devil: 'dark summon',
    blackdevil: 'dark summon', demonicfire: 'fire pillar', demonicfire2: 'fire pillar', demonicfire3: 'fire pillar',
    demonicfire4: 'fire pillar', manhole: 'dark bind', anklesnare: 'plant bind', summonslave: 'dark summon',
    item_cloud: 'water vanish',

    // Songs, shown on the singer
    bottom_lullaby: 'soul song', bottom_richmankim: 'gold song', bottom_eternalchaos: 'dark song',
    bottom_drumbattlefield: 'fire song', bottom_ringnibelungen: 'steel song', bottom_rokisweil: 'wind song',
    bottom_intoabyss: 'water song', bottom_siegfried: 'ice song', bottom_whistle: 'wind song',
    bottom_assassincross: 'dark song', bottom_poembragi: 'holy song', bottom_appleidun: 'plant song',
    bottom_dontforgetme: 'water song', bottom_fortunekiss: 'love song', bottom_serviceforyou: 'star song',
    bottom_gospel: 'holy song', '517_music': 'holy song',

    // Effects on the ground
    firewall: 'fire wall', firewall2: 'fire wall', glasswall3: 'holy wall', glasswall4: 'water wall',
    kaen: 'fire wall', tatami: 'earth wall', wallofthorn: 'plant wall', quagmire: 'earth field',
    venomdust2: 'poison field', firepillaron: 'fire field', forestlight6: 'soul field', bottom_ani: 'love field',
    bottom_maelstrom: 'water field', bottom_bloodylust: 'blood field', bot_reverb: 'sound field',
    bot_reverb2: 'dark field', shockwave2: 'thunder field', bottom_mag: 'holy field', bottom_sanc: 'plant field',
    bottom_basilica: 'star field', bottom_basilica2: 'star field', thorntrap: 'plant spikes', trap_01: 'plant trap',
    trap_02: 'wind trap', trap_03: 'fire trap', trap_03_2: 'ice trap', trap_03_3: 'fire trap', trap_03_4: 'earth trap',
    trap_03_5: 'holy trap', trap_03_6: 'thunder trap', trap_04: 'fire trap', trap_05: 'sound trap',
    trap_3_magenta: 'love trap', trap_3_cobalt: 'water trap', trap_3_maze: 'star trap', trap_3_thorn: 'plant trap',
    trap_3_cluster: 'fire trap', magenta_trap: 'love burst', cobalt_trap: 'water burst', maize_trap: 'star burst',
    verdure_trap: 'plant burst', blastminebomb: 'fire nova', skidtrap: 'wind burst', removetrap: 'machine burst',
    springtrap: 'machine burst', flasher: 'holy nova', freezing: 'ice nova', ruwach: 'holy orbit',
    sight2: 'fire search', wh_deepblindtrap: 'dark nova', wh_solidtrap: 'earth nova', wh_swifttrap: 'wind nova',
    wh_flametrap: 'fire nova',

    // Looks for effects whose table rows only shake, flash or sound
    crashearth: 'earth smash', sui_explosion: 'fire nova', potion_berserk: 'blood drink', pressure: 'holy smash',
    falconassault: 'steel claws', chemical2dash: 'steel thrust', aciddemon: 'poison burst', dragonfear: 'dark nova',
    npc_earthquake: 'earth quake', energydrain: 'soul drain', magiccrasher: 'soul smash', magiccrasher2: 'dark curse',
    transbluebody: 'water boost', tetracasting: 'soul cast', sonicblowhit: 'steel slash', moonslasher: 'steel tornado',
    windmill: 'wind tornado', rush_windmill: 'wind song', swing_dance: 'love song', talk_frostjoke: 'ice song',
    talk_scream: 'sound nova', hasteup: 'steel boost', em_diamond_storm: 'ice storm', meteorstorm: 'fire storm',

    // Scenery of maps
    smoke: 'machine steam', torch: 'fire fume', bubble: 'water fume', gaspush: 'poison steam', banjjakii: 'star fume',
    forestlight5: 'holy fume', firepillaron2: 'fire fume', spr_mash: 'plant fume', flowerleaf: 'love fume',
    colorpaper: 'star nova',

    // Effects that are only heard
    hit2_sound: '', greed_sound: 'gold coins', spear_hit_sound: '', dropeffect_pink: 'love loot',
    dropeffect_yellow: 'star loot', dropeffect_red: 'blood loot',
};
