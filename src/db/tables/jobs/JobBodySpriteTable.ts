import { JOBID } from './JOBID';
import { JobForms } from './JobForms';
import { shareJobRow } from './shareJobRow';

/** File names by job id. */
export type JobNames = Readonly<Partial<Record<number, string>>>;

/** File names of the jobs' body sprites, in the code page of the archives; a job without one looks like a novice. */
export const JobBodySpriteTable: Partial<Record<number, string>> = {
    [JOBID.NOVICE]: '\xC3\xCA\xBA\xB8\xC0\xDA', // 초보자
    [JOBID.SWORDMAN]: '\xB0\xCB\xBB\xE7', // 검사
    [JOBID.MAGICIAN]: '\xB8\xB6\xB9\xFD\xBB\xE7', // 마법사
    [JOBID.ARCHER]: '\xB1\xC3\xBC\xF6', // 궁수
    [JOBID.ACOLYTE]: '\xBC\xBA\xC1\xF7\xC0\xDA', // 성직자
    [JOBID.MERCHANT]: '\xBB\xF3\xC0\xCE', // 상인
    [JOBID.THIEF]: '\xB5\xB5\xB5\xCF', // 도둑
    [JOBID.KNIGHT]: '\xB1\xE2\xBB\xE7', // 기사
    [JOBID.PRIEST]: '\xC7\xC1\xB8\xAE\xBD\xBA\xC6\xAE', // 프리스트
    [JOBID.WIZARD]: '\xC0\xA7\xC0\xFA\xB5\xE5', // 위저드
    [JOBID.HUNTER]: '\xC7\xE5\xC5\xCD', // 헌터
    [JOBID.ASSASSIN]: '\xBE\xEE\xBC\xBC\xBD\xC5', // 어세신
    [JOBID.KNIGHT2]: '\xC6\xE4\xC4\xDA\xC6\xE4\xC4\xDA_\xB1\xE2\xBB\xE7', // 페코페코_기사
    [JOBID.CRUSADER]: '\xC5\xA9\xB7\xE7\xBC\xBC\xC0\xCC\xB4\xF5', // 크루세이더
    [JOBID.MONK]: '\xB8\xF9\xC5\xA9', // 몽크
    [JOBID.SAGE]: '\xBC\xBC\xC0\xCC\xC1\xF6', // 세이지
    [JOBID.ROGUE]: '\xB7\xCE\xB1\xD7', // 로그
    [JOBID.ALCHEMIST]: '\xBF\xAC\xB1\xDD\xBC\xFA\xBB\xE7', // 연금술사
    [JOBID.BARD]: '\xB9\xD9\xB5\xE5', // 바드
    [JOBID.DANCER]: '\xB9\xAB\xC8\xF1', // 무희
    [JOBID.MARRIED]: '\xB0\xE1\xC8\xA5', // 결혼
    [JOBID.SUPERNOVICE]: '\xBD\xB4\xC6\xDB\xB3\xEB\xBA\xF1\xBD\xBA', // 슈퍼노비스
    [JOBID.NINJA]: '\xB4\xD1\xC0\xDA', // 닌자
    [JOBID.SUMMER]: '\xBF\xA9\xB8\xA7', // 여름
    [JOBID.KNIGHT_H]: '\xB7\xCE\xB5\xE5\xB3\xAA\xC0\xCC\xC6\xAE', // 로드나이트
    [JOBID.WIZARD_H]: '\xC7\xCF\xC0\xCC\xC0\xA7\xC0\xFA\xB5\xE5', // 하이위저드
    [JOBID.BLACKSMITH_H]: '\xC8\xAD\xC0\xCC\xC6\xAE\xBD\xBA\xB9\xCC\xBD\xBA', // 화이트스미스
    [JOBID.HUNTER_H]: '\xBD\xBA\xB3\xAA\xC0\xCC\xC6\xDB', // 스나이퍼
    [JOBID.CRUSADER_H]: '\xC6\xC8\xB6\xF3\xB5\xF2', // 팔라딘
    [JOBID.SAGE_H]: '\xC7\xC1\xB7\xCE\xC6\xE4\xBC\xAD', // 프로페서
    [JOBID.ROGUE_H]: '\xBD\xBA\xC5\xE4\xC4\xBF', // 스토커
    [JOBID.ALCHEMIST_H]: '\xC5\xA9\xB8\xAE\xBF\xA1\xC0\xCC\xC5\xCD', // 크리에이터
    [JOBID.BARD_H]: '\xC5\xAC\xB6\xF3\xBF\xEE', // 클라운
    [JOBID.DANCER_H]: '\xC1\xFD\xBD\xC3', // 집시
    [JOBID.LINKER]: '\xBC\xD2\xBF\xEF\xB8\xB5\xC4\xBF', // 소울링커
    [JOBID.RUNE_KNIGHT]: '\xB7\xE9\xB3\xAA\xC0\xCC\xC6\xAE', // 룬나이트
    [JOBID.WARLOCK]: '\xBF\xF6\xB7\xCF', // 워록
    [JOBID.RANGER]: '\xB7\xB9\xC0\xCE\xC1\xAE', // 레인져
    [JOBID.ARCHBISHOP]: '\xBE\xC6\xC5\xA9\xBA\xF1\xBC\xF3', // 아크비숍
    [JOBID.MECHANIC]: '\xB9\xCC\xC4\xC9\xB4\xD0', // 미케닉
    [JOBID.GUILLOTINE_CROSS]: '\xB1\xE6\xB7\xCE\xC6\xBE\xC5\xA9\xB7\xCE\xBD\xBA', // 길로틴크로스
    [JOBID.ROYAL_GUARD]: '\xB0\xA1\xB5\xE5', // 가드
    [JOBID.SORCERER]: '\xBC\xD2\xBC\xAD\xB7\xAF', // 소서러
    [JOBID.MINSTREL]: '\xB9\xCE\xBD\xBA\xC6\xAE\xB7\xB2', // 민스트럴
    [JOBID.WANDERER]: '\xBF\xF8\xB4\xF5\xB7\xAF', // 원더러
    [JOBID.SURA]: '\xBC\xF6\xB6\xF3', // 수라
    [JOBID.RUNE_KNIGHT2]: '\xB7\xE9\xB3\xAA\xC0\xCC\xC6\xAE\xBB\xDA\xB6\xEC', // 룬나이트쁘띠
    [JOBID.FROG_NINJA]: '\xB3\xEB\xBA\xF1\xBD\xBA\xC6\xF7\xB8\xB5', // 노비스포링
    [JOBID.PECO_SWORD]: '\xC6\xE4\xC4\xDA\xB0\xCB\xBB\xE7', // 페코검사
    [JOBID.FROG_LINKER]: '\xB5\xCE\xB2\xA8\xBA\xF1\xBC\xD2\xBF\xEF\xB8\xB5\xC4\xBF', // 두꺼비소울링커
    [JOBID.PIG_CREATOR]: '\xB5\xC5\xC1\xF6\xC5\xA9\xB8\xAE\xBF\xA1\xC0\xCC\xC5\xCD', // 돼지크리에이터
    [JOBID.RADERE_NOVICE]: '\xB3\xEB\xBA\xF1\xBD\xBA\xC6\xF7\xB8\xB5', // 노비스포링
    [JOBID.RADERE_SNOVICE]: '\xBD\xB4\xC6\xDB\xB3\xEB\xBA\xF1\xBD\xBA\xC6\xF7\xB8\xB5', // 슈퍼노비스포링
    [JOBID.SUPERNOVICE2]: '\xBD\xB4\xC6\xDB\xB3\xEB\xBA\xF1\xBD\xBA', // 슈퍼노비스
    [JOBID.LION_KNIGHT]: '\xBB\xE7\xC0\xDA\xB1\xE2\xBB\xE7', // 사자기사
    [JOBID.LION_KNIGHT_H]: '\xBB\xE7\xC0\xDA\xB7\xCE\xB5\xE5\xB3\xAA\xC0\xCC\xC6\xAE', // 사자로드나이트
    [JOBID.LION_ROYAL_GUARD]: '\xBB\xE7\xC0\xDA\xB7\xCE\xBE\xE2\xB0\xA1\xB5\xE5', // 사자로얄가드
    [JOBID.LION_RUNE_KNIGHT]: '\xBB\xE7\xC0\xDA\xB7\xE9\xB3\xAA\xC0\xCC\xC6\xAE', // 사자룬나이트
    [JOBID.LION_CRUSADER]: '\xBB\xE7\xC0\xDA\xC5\xA9\xB7\xE7\xBC\xBC\xC0\xCC\xB4\xF5', // 사자크루세이더
    [JOBID.LION_CRUSADER_H]: '\xBB\xE7\xC0\xDA\xC6\xC8\xB6\xF3\xB5\xF2', // 사자팔라딘
    [JOBID.KAGEROU]: 'kagerou',
    [JOBID.OBORO]: 'oboro',
    [JOBID.REBELLION]: 'rebellion',
    [JOBID.DO_SUMMONER]: 'summoner',
    [JOBID.STAR_EMPEROR]: '\xBC\xBA\xC1\xA6', // 성제
    [JOBID.SOUL_REAPER]: '\xBC\xD2\xBF\xEF\xB8\xAE\xC6\xDB', // 소울리퍼
    [JOBID.STAR_EMPEROR2]: '\xC7\xD8\xC5\xC2\xBC\xBA\xC1\xA6', // 해태성제
    [JOBID.DRAGON_KNIGHT]: 'dragon_knight',
    [JOBID.MEISTER]: 'meister',
    [JOBID.SHADOW_CROSS]: 'shadow_cross',
    [JOBID.ARCH_MAGE]: 'arch_mage',
    [JOBID.CARDINAL]: 'cardinal',
    [JOBID.WINDHAWK]: 'windhawk',
    [JOBID.IMPERIAL_GUARD]: 'imperial_guard',
    [JOBID.BIOLO]: 'biolo',
    [JOBID.ABYSS_CHASER]: 'abyss_chaser',
    [JOBID.ELEMENTAL_MASTER]: 'elemetal_master',
    [JOBID.INQUISITOR]: 'inquisitor',
    [JOBID.TROUBADOUR]: 'troubadour',
    [JOBID.TROUVERE]: 'trouvere',
    [JOBID.DRAGON_KNIGHT_RIDING]: 'dragon_knight_riding',
    [JOBID.MEISTER_RIDING]: 'meister_riding',
    [JOBID.SHADOW_CROSS_RIDING]: 'shadow_cross_riding',
    [JOBID.ARCH_MAGE_RIDING]: 'arch_mage_riding',
    [JOBID.CARDINAL_RIDING]: 'cardinal_riding',
    [JOBID.WINDHAWK_RIDING]: 'windhawk_riding',
    [JOBID.IMPERIAL_GUARD_RIDING]: 'imperial_guard_riding',
    [JOBID.BIOLO_RIDING]: 'biolo_riding',
    [JOBID.ABYSS_CHASER_RIDING]: 'abyss_chaser_riding',
    [JOBID.ELEMENTAL_MASTER_RIDING]: 'elemetal_master_riding',
    [JOBID.INQUISITOR_RIDING]: 'inquisitor_riding',
    [JOBID.TROUBADOUR_RIDING]: 'troubadour_riding',
    [JOBID.TROUVERE_RIDING]: 'trouvere_riding',
    [JOBID.WINDHAWK2]: 'wolf_windhawk',
    [JOBID.MEISTER2]: 'meister_madogear2',
    [JOBID.DRAGON_KNIGHT2]: 'dragon_knight_chicken',
    [JOBID.SKY_EMPEROR]: 'sky_emperor',
    [JOBID.SOUL_ASCETIC]: 'soul_ascetic',
    [JOBID.SHINKIRO]: 'shinkiro',
    [JOBID.SHIRANUI]: 'shiranui',
    [JOBID.NIGHT_WATCH]: 'night_watch',
    [JOBID.HYPER_NOVICE]: 'hyper_novice',
    [JOBID.SPIRIT_HANDLER]: 'spirit_handler',
    [JOBID.DRUID]: 'druid',
    [JOBID.KARNOS]: 'karnos',
    [JOBID.ALITEA]: 'alitea',
    [JOBID.WEREWOLF]: 'werewolf',
    [JOBID.WERERAPTOR]: 'wereraptor',
    [JOBID.DRUID_RIDING]: 'druid_riding',
    [JOBID.KARNOS_RIDING]: 'karnos_riding',
    [JOBID.ALITEA_RIDING]: 'alitea_riding',
};

for (const [job, ...forms] of JobForms) shareJobRow(JobBodySpriteTable, job, forms);
