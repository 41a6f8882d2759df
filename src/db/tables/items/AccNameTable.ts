/**
 * The ends of the headgear sprites' file names, in the archives' code page. The game's own list is added to this table.
 */
export const AccNameTable: Partial<Record<number, string>> = {
    1: '_\xB0\xED\xB1\xDB', // _고글
    4: '_\xB2\xC9', // _꽃
    18: '_\xBC\xAD\xC5\xAC\xB8\xB4', // _서클릿
    73: '_\xBF\xE4\xC1\xA4\xC0\xC7\xB1\xCD', // _요정의귀
    176: '_\xBC\xF6\xB3\xE0\xB8\xF0\xC0\xDA', // _수녀모자
    177: '_\xBC\xF6\xB3\xE0\xB8\xF0\xC0\xDA', // _수녀모자
    292: '_\xBF\xE4\xC1\xA4\xC0\xC7\xB1\xCD', // _요정의귀
    293: '_\xBF\xE4\xC1\xA4\xC0\xC7\xB1\xCD', // _요정의귀
    294: '_\xBF\xE4\xC1\xA4\xC0\xC7\xB1\xCD', // _요정의귀
    295: '_\xBF\xE4\xC1\xA4\xC0\xC7\xB1\xCD', // _요정의귀
    880: '',
    881: '',
    883: '',
    1074: '',
    1193: '_\xBB\xFD\xC1\xE3\xB8\xF0\xC0\xDA1', // _생쥐모자1
    1194: '_\xBB\xFD\xC1\xE3\xB8\xF0\xC0\xDA2', // _생쥐모자2
    1195: '_\xBB\xFD\xC1\xE3\xB8\xF0\xC0\xDA3', // _생쥐모자3
    1196: '_\xBB\xFD\xC1\xE3\xB8\xF0\xC0\xDA4', // _생쥐모자4
    1197: '_\xBB\xFD\xC1\xE3\xB8\xF0\xC0\xDA5', // _생쥐모자5
    1589: '_BLUECAT_EAR',
    1592: '_Choco_Minihat',
    1594: '_Special_Doram_Hat',
};
