import { Session } from '../../../core/state/Session';
import { handle, hookPackets, type PacketOf } from '../../../network/hookPackets';
import { PACKET } from '../../../network/packets/PACKET';
import { sendRequest } from '../../../network/sendRequest';
import { character } from '../../../player/status/character';
import { Bank } from '../../../windows/shops/Bank/Bank';
import type { BankRefusal } from '../../../windows/shops/Bank/bankAmounts';

const { CZ, ZC } = PACKET;

type Transfer = PacketOf<typeof ZC.ACK_BANKING_DEPOSIT>;
type Refusals = Readonly<Record<number, BankRefusal>>;

const DONE = 0;
const DEPOSIT_REFUSALS: Refusals = { 2: { line: 2780, chat: 2456 }, 3: { line: 2783, chat: 2787 } };
const WITHDRAWAL_REFUSALS: Refusals = { 1: { line: 2786, chat: 2455 } };

function onCheck({ money }: PacketOf<typeof ZC.BANKING_CHECK>): void {
    if (Bank.isShown) return;
    Bank.show();
    Bank.updateBankDisplay(money, character.figures.zeny);
    Bank.focusInput();
}

function showTransfer({ reason, money }: Transfer, refusals: Refusals): void {
    const refusal = refusals[reason];
    Bank.settleRequest();
    if (reason === DONE) {
        Bank.updateBankDisplay(money, character.figures.zeny);
        Bank.clearError();
    } else if (refusal) {
        Bank.refuse(refusal);
    }
}

export const BankHandlers = {
    init(): void {
        hookPackets([
            handle(ZC.ACK_OPEN_BANKING, () => sendRequest(CZ.REQ_BANKING_CHECK, { AID: Session.AID })),
            handle(ZC.BANKING_CHECK, onCheck),
            handle(ZC.ACK_BANKING_DEPOSIT, (transfer) => showTransfer(transfer, DEPOSIT_REFUSALS)),
            handle(ZC.ACK_BANKING_WITHDRAW, (transfer) => showTransfer(transfer, WITHDRAWAL_REFUSALS)),
            handle(ZC.ACK_CLOSE_BANKING, () => Bank.hide()),
        ]);
    },
};
