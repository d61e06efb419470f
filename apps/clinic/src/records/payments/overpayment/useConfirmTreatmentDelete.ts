/*
 * Reads what is booked on a treatment, checks whether the member may delete all of it, and then
 * either says that deletion is blocked or asks how to go on. The rights are checked before the
 * longer reads for the message, so a blocked member gets the refusal without them. The message is
 * put together from the payments, what the clinic spent and what it owes labs. Nothing is written
 * here: the choice runs one of the two callbacks from the question. If a read fails, the promise
 * rejects and the caller has to handle it.
 */
import { mayPayTo } from '@quorvelane/domain/permissions';
import {
  isOfKind,
  MEMBER_PAYMENT_KINDS,
  PATIENT_PAYMENT_KINDS,
  type TransactionKind,
} from '@quorvelane/domain/transactionKinds';
import { useCallback } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { DOT } from '#/components/lists/WholeParts';
import { useAmountsText } from '#/components/money/useAmountsText';
import type { AlertButton } from '#/device/alert';
import { useSystem } from '#/library/data/liveQueries';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { useCompleteBills } from '#/records/treatments/list/useTreatmentViewer';
import { treatmentTransactionAbility } from '#/records/treatments/transactionGates';
import { getFullName } from '#/utils/getFullName';
import { CREDIT_DEPOSIT_ABILITY } from './overpaymentAbilities';
import { readOwedToLabs, readSpentOnTreatment } from './readSpentOnTreatment';

const TITLE = 'حذف المعالجة';
export const TREATMENT_DELETE_BLOCKED_BY_TRANSACTIONS =
  'لا يمكنك حذف هذه المعالجة، لأن عليها دفعات أو نفقات لا تملك صلاحية حذفها. اطلب ذلك من مالك العيادة.';

const NOTHING_PAID = 'لا يمكن استعادة المعالجة بعد حذفها.';
const PAYMENTS_DELETED_TOO = 'عند حذف المعالجة، تُحذف جميع الدفعات المسجلة سابقًا والمرتبطة بهذه المعالجة.';
/** Above the list of who got how much. */
const SPENT_DELETED_TOO = 'ويُحذف من الحسابات أيضًا ما دفعته العيادة لأجلها، مع أنه خرج من الصندوق:';
/** Above the list of labs. */
const OWED_DELETED_TOO = 'ويُحذف من حسابات المخابر أيضًا ما لم تدفعه العيادة لها بعد لأجل هذه المعالجة:';

type Question = {
  treatmentId: string;
  treatmentLabel: string;
  isOwnTreatment: boolean;
  /** Deletes the treatment with all its payments and expenses. */
  onDelete: () => void;
  /** Deletes the treatment after its payments have become the patient's credit. */
  onConvertPaymentsToCredit: () => void;
};

/**
 * Asks what is to become of a treatment's money before the treatment is deleted, or says why it can't be deleted. The
 * promise resolves once the question is answered.
 */
export const useConfirmTreatmentDelete = () => {
  const { db } = useSystem();
  const checker = useAbilityChecker();
  const alert = useAlert();
  const amountsText = useAmountsText();
  const bills = useCompleteBills();
  return useCallback(
    async ({ treatmentId, treatmentLabel, isOwnTreatment, onDelete, onConvertPaymentsToCredit }: Question) => {
      // Rows without a payment date are read as well: they would be deleted with the treatment, so
      // they count for the rights and for the wording.
      const rows = await db
        .selectFrom('transactions')
        .select(['kind', 'paid_at', 'amount', 'payee_organization_association_id as payee'])
        .where('treatment_id', '=', treatmentId)
        .execute();
      const rowsOf = (kinds: readonly TransactionKind[]) => rows.filter(({ kind }) => isOfKind(kinds, kind));
      const payouts = rowsOf(MEMBER_PAYMENT_KINDS);
      // Payouts to members need a right of their own, and all other rows share the one for
      // treatment transactions. With 3 rows of which 1 is a payout, both are needed; with payouts
      // alone, just the second; with no rows, none.
      const needed = [
        ...(rows.length > payouts.length ? [treatmentTransactionAbility(isOwnTreatment, 'delete')] : []),
        ...(payouts.length > 0 ? [{ on: 'member_payouts', action: 'delete' }] : []),
      ];
      const viewer = checker?.inputs.permission;
      // Besides the general right, the member must be allowed to pay each payee concerned. Without
      // a known viewer any payout blocks the deletion, while a treatment without payouts passes.
      const mayTakeBack = payouts.every(({ payee }) => viewer && mayPayTo(payee, viewer));
      if (!mayTakeBack || !needed.every((ability) => checker?.can(ability))) {
        return alert(TITLE, TREATMENT_DELETE_BLOCKED_BY_TRANSACTIONS, [{ text: 'حسنًا', style: 'cancel' }]);
      }
      // A payment without a date or with an amount of 0 or null leaves nothing to turn into
      // credit, so it doesn't count here.
      const hasPayments = rowsOf(PATIENT_PAYMENT_KINDS).some(({ paid_at, amount }) => paid_at && amount);
      // Members who may not deposit credit can still delete; they just don't get the offer, and
      // the message changes with it.
      const isCreditOffered = hasPayments && checker?.can(CREDIT_DEPOSIT_ABILITY);
      const message = isCreditOffered
        ? 'يمكنك بدلًا من ذلك تحويل تلك المبالغ إلى رصيد للمريض يُستخدم في معالجاته القادمة.'
        : 'سيؤدي هذا إلى تغيير الحسابات المالية لهذا المريض.';
      // Builds one block of the message: a blank line, the title, then a line for each payee.
      // Payees whose amounts give no text are dropped, and if none are left the title goes too, so
      // that it never stands above an empty list.
      const listBelow = (title: string, payees: Awaited<ReturnType<typeof readOwedToLabs>>) => {
        const lines = payees.flatMap(({ payee, amounts }) => {
          const text = amountsText(amounts);
          return text ? [`${payee}: ${text}`] : [];
        });
        return lines.length > 0 ? `\n\n${[title, ...lines].join('\n')}` : '';
      };
      const spent = listBelow(SPENT_DELETED_TOO, await readSpentOnTreatment(db, treatmentId));
      // Where payments are missing on the device, all lab work would seem unpaid.
      const isPaidKnown = isOwnTreatment ? bills.own : bills.others;
      // When the payments for this kind of treatment, own or others', aren't complete, the block
      // is left out rather than showing a debt that may not exist.
      const owed = isPaidKnown ? listBelow(OWED_DELETED_TOO, await readOwedToLabs(db, treatmentId)) : '';
      const patient = await db
        .selectFrom('treatments')
        .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
        .select(['patient_profiles.first_name', 'patient_profiles.last_name'])
        .where('treatments.id', '=', treatmentId)
        .executeTakeFirst();
      // The patient or the name may be missing; filter drops the empty part, so the separator
      // appears just between two texts.
      const about = [getFullName(patient ?? {}), treatmentLabel].filter(Boolean).join(DOT);
      // Awaiting this keeps the hook's promise pending until a button is pressed or the alert is
      // dismissed.
      await new Promise<void>((resolve) => {
        const choice = (text: string, style: AlertButton['style'], choose?: () => void): AlertButton => ({
          text,
          style,
          // Resolves first and then runs the choice, so the promise doesn't wait for the deletion.
          // Cancel has no choice to run.
          onPress: () => {
            resolve();
            choose?.();
          },
        });
        const buttons = [
          choice('إلغاء', 'cancel'),
          ...(isCreditOffered
            ? [choice('تحويل المبالغ المدفوعة إلى رصيد وحذف المعالجة', 'default', onConvertPaymentsToCredit)]
            : []),
          choice(rows.length > 0 ? 'حذف المعالجة ودفعاتها' : TITLE, 'destructive', onDelete),
        ];
        // The sentence about credit or changed accounts makes sense only when something is booked;
        // otherwise the text just says that deletion is final.
        const money = rows.length > 0 ? `${PAYMENTS_DELETED_TOO} ${message}` : NOTHING_PAID;
        alert(TITLE, `${money}${spent}${owed}`, buttons, { about, onDismiss: resolve });
      });
    },
    [db, checker, alert, amountsText, bills],
  );
};
