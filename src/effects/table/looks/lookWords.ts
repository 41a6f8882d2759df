import type { ElementName } from './elements';
import type { ShapeName } from './shapes';

// The words that names of effects are made of, in English, Latin, German and Japanese. The list that has a word tells
// its element or its shape. A word in both kinds of lists tells both.

// biome-ignore format: a paragraph for each element
export const ELEMENT_WORDS: Readonly<Record<ElementName, string>> = {
    fire: `claymore flare volcano suicide fire flame burn hell hells inferno magma lava volcanic meteor crimson
        blazing conflagration tinder bomb bombard exposion explosion explosive mine ardor phoenix comet sun noon
        sunset prominence napalm blast red exor`,
    ice: `ice freeze frost cold diamond crystal chill jack frozen stasis`,
    water: `suiton water rain rainstorm marine diluvio freshshrimp mist blue ki_sul severe spraying`,
    wind: `violentgale wind storm tornado hurricane breeze procella sonic incagility agiup walk dash smoke dust
        powder silent axetornado windcutter stormkick dance run`,
    thunder: `shock lightbolt lightning thunder jupitel yufitel electric spark laser rideinlightning thunderstorm`,
    earth: `landprotector earth quake ground terremotus sandy seismic gravitation strantum tremor crater golem
        earthgrave tortoise`,
    poison: `enchantpoison poison venom acidified detoxication serpens purple deadly poisoning swamp potent edp`,
    dark: `enervation manhole dark shadow curse death abyss night midnight kage akumu black fear fatal hated illusion
        ankoku crow cloaking hidden nipelheim`,
    soul: `tanji silenceattack soul spirit psychic phantom telekinesis magic spell energy talisman exorcism
        mystic mystery mystical charm aura soulstrike soulchange sma stin tele`,
    holy: `benedictio revive holy light angel divinus heaven sanctum magnus blessing benedictum faith judgement judge
        cross oratio religio turnundead grace resurrection providence god pneuma yellow guardian sacrifice
        secrament consecration piety punish duplelight ray radiant arbitrium effligo petitio framen`,
    plant: `verdure plant thorn thorns wooden woodenwarrior bloom roseblossom flower fairy mandragora green helltree
        dilectio mayhemic hyun_rok hyun_roks nyanggrass flos`,
    blood: `bleeding blooddrain hamiblood fury rageburst savage criticalwound madness`,
    love: `vallentine pink wink lovers baby`,
    star: `star moon sky galaxy dawn twinkling hesperuslit newmoon fullmoon infraredscan`,
    sound: `reverberation voice howling metalicsound rhythmical`,
    steel: `blade spear dagger arrow weapon shot brandish cross_slash`,
    axe: `axe axeboomerang`,
    knife: `kunaikaiten kunaikussetsu kunaiwaikyoku fuumashouaku fuumakouchiku`,
    shield: `shield guard shieldboomerang shieldcharge defender deffender rebound`,
    gold: `coin`,
    bomb: `grenade grenades`,
    glass: `pharmacy throwitem`,
    paper: `card tarotcard researchreport`,
    machine: `a_machine d_machine battle abr vulcanarm arms launcher cart cartboost cartcannon`,
};

// biome-ignore format: a paragraph for each shape
export const SHAPE_WORDS: Readonly<Partial<Record<ShapeName, string>>> = {
    heal: `heal recovery cure reparatio mediale detoxication vita`,
    eat: `mochi freshshrimp bunchofshrimp tunabelly`,
    coins: `coin stealcoin`,
    triumph: `revive joblvup hapgyeok resurrection wewish complete angel`,
    award: `mvp`,
    make: `refineok ok`,
    fail: `refinefail fail failure`,
    break: `stripweapon breaker spellbreaker crusher dispell rejectsword meltdown rulebreak breakinglimit break`,
    drain: `soulchange stealing blooddrain energydrain`,
    absorb: `absorbspirits conversion gathering`,
    summon: `summon servantweapon woodenwarrior fairy totem portal communion golem warior changematerial mandragora
        flock`,
    vanish: `cloaking smoke exceed mist dust powder illusion mystery_illusion walk bunsinjyutsu`,
    song: `song humming dance serenade symphony sonata echo voice sound music rhythmical rhapsody nocturn capriccio
        march requiem interlude howling chattering lion harmonize soundblend metalicsound hiss fvoice`,
    guard: `shield guard defender deffender defence protection reflectshield reflectdamage stance flamearmor care
        providence`,
    bless: `benedictio blessing benedictum faith piety religio argutus secrament oratio competentia presens
        consecration soulink grace petitio framen divinus votum spirit baby vallentine`,
    curse: `bleeding enervation curse decagility slowpoison provoke fear hated criticalwound sign marker
        siennaexecrate instantdeath death chill`,
    daze: `stunattack wideconfuse`,
    sleep: `sleepattack zzz`,
    bind: `freeze silenceattack stop circle cursedcircle stasis grooming`,
    search: `detecting infraredscan truesight`,
    boost: `enhance enchantpoison twohandquicken spearquicken concentration incagility agiup power maximize overthrust
        adrenaline fury endure aura energy increasing rageburst vigor enchanting change activity talisman madness
        run unlimit cartboost weapon hptime sptime edp body heat_barrel charm`,

    slash: `brandishspear slash slasher blade brand overbrand kirikage kasumikiri issen axe setsudan savage frenzy
        gissen kagegari brandish jyumonjikiri cutter windcutter eraser crossimpact counterslash crossripperslasher
        kagenomai overslash deft combo`,
    claws: `claw scratch bite wugbite scaroftarou arclouse pickypeck`,
    cross: `lexaeterna lexdivina holycross cross judgement judge turnundead exor exorcism punish`,
    thrust: `pierce spear stab backstap rush charge chargingpierce wugstrike banishingpoint pinpointattack stemspear
        telum acies unlucky_rush dash`,
    fist: `kick knuckle combo tripleattack triple blow sonicblow crescentelbow dragoncombo fallenempire stormkick
        jumpkick battering doublebowlingbash attack impact skynetblow flashcombo`,
    smash: `hammer smash swing pressure crusher buster stomp mighty imperial trample gateofhell raisingdragon`,
    burst: `hit`,
    arrow: `arrow arrowshot aimed shooting projectile projection crescive hawkrush crow fatal_shadow_crow chasing_shot`,
    volley: `arrowstorm rhythmshooting calamitygale galestorm`,
    shots: `shot gun desperado tripleaction tracking vulcan vulcanarm magazine firing bullseye rapidshower
        spreadattack only_one_bullet wild_fire vigilante slugshot magicalbullet intensive_aim`,
    throw: `throwitem shieldboomerang axeboomerang hawkboomerang spearbmr kunaikaiten kunaikussetsu kunaiwaikyoku
        fuumashouaku fuumakouchiku grenade tarotcard shield_shooting dancing_knife card`,
    ball: `tanji ball strike chemical soul_vc zone psychic crimson napalm bomb jupitel yufitel`,
    swarm: `soulstrike astral_strike servant_w chain_reaction tetra tetravortex`,
    beam: `laser cannon ray breath blaster cannonade stream firebreath launcher raidenpou kinryuuhou cannonspear
        tigercannon rampageblaster rayofgenesis`,
    bolt: `bolt lightbolt lightning thunder chainlightning fallen fallingstar comet star_burst`,
    storm: `storm rain rainstorm meteor magnus thunderstorm galaxy bloom festival dropping bombard climax diamonddust
        conflagration`,
    pillar: `volcano firepillar inferno sunset rising eruption prominence`,
    tornado: `violentgale cartrevolution tornado hurricane spin axetornado spiral rolling procella`,
    spikes: `thorn thorns crystal helltree earthgrave rock_down hells_drive terra_drive`,
    quake: `landprotector quake earthdrive tremor seismic ground gravitation crater`,
    nova: `claymore suicide flare nova explosion blast magnum mine flame exceedbreak solarburst expansion demol`,

    trap: `trap`,
    field: `bottom`,
    wall: `wall`,
    link: `linelink link`,
    loot: `dropeffect`,
};

/** Words that contain another word by chance. They tell nothing themselves. */
export const IDLE_WORDS = `hyun_rok hyun_roks ankoku smash elemental elementals warrior directions ready double of the and all at in to from`;
