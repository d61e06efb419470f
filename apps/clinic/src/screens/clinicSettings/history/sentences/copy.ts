/*
 * Holds the Arabic wording of the change history and chooses the template for a transaction or a
 * payment. `did` joins a verb pair with the rest of a sentence into both gendered forms, and
 * `COPY` collects these beside plain strings for text without an actor. The templates keep their
 * placeholders in braces, to be filled when a sentence is rendered. `transactionLineTemplate` and
 * `paymentHeadlineTemplate` look at known facts about a record, such as its kind and whether a
 * name is available, and return an entry of `COPY` rather than finished text.
 */
import type { PaymentGroupKind } from '@quorvelane/domain/paymentGroupKinds';
import { kindOfMoney, type TransactionKind } from '@quorvelane/domain/transactionKinds';
import { type GenderedText, gendered, type ReaderGender } from '#/library/user/gendered';

/** A sentence about what the actor did, from the verb for men, the verb for women, and the rest. */
const did = ([masculine, feminine]: readonly [string, string], rest: string): GenderedText =>
  gendered(`${masculine} {actor} ${rest}`, `${feminine} {actor} ${rest}`);

/**
 * In this and the following pairs the masculine form comes first, as `did` unpacks them by
 * position. Both are strings, so the compiler wouldn't notice a swapped pair. For example,
 * `did(ADDED, 'المريض {patient}')` gives "أضاف {actor} المريض {patient}" and "أضافت {actor} المريض
 * {patient}".
 */
const ADDED = ['أضاف', 'أضافت'] as const;
/**
 * For edits in general; `CHANGED` goes with sentences that name what changed, such as an amount, a
 * status or a role.
 */
const EDITED = ['عدّل', 'عدّلت'] as const;
const DELETED = ['حذف', 'حذفت'] as const;
const CHANGED = ['غيّر', 'غيّرت'] as const;
const RECORDED = ['سجّل', 'سجّلت'] as const;
/**
 * Followed by "أرشفة", this also expresses unarchiving: the actor cancelled the archiving of the
 * record.
 */
const CANCELLED = ['ألغى', 'ألغت'] as const;
/**
 * Used where a treatment is paid from the patient's credit, while other transactions are
 * "recorded" with `RECORDED`.
 */
const PAID = ['سدّد', 'سدّدت'] as const;
const SAVED = ['حفظ', 'حفظت'] as const;
const ARCHIVED = ['أرشف', 'أرشفت'] as const;
const BOOKED = ['حجز', 'حجزت'] as const;
/**
 * Needs "عن" at the start of the rest, as in the sentence for an appointment whose cancellation
 * was withdrawn.
 */
const TOOK_BACK = ['تراجع', 'تراجعت'] as const;
const MOVED = ['حوّل', 'حوّلت'] as const;
const NAMED = ['سمّى', 'سمّت'] as const;
/**
 * Serves several meanings through the words after it: a wallet gets its original name back, a task
 * is opened again, and a member's right returns to what the role allows.
 */
const GAVE_BACK = ['أعاد', 'أعادت'] as const;
const GAVE = ['أعطى', 'أعطت'] as const;
/**
 * The counterpart of `GAVE` for rights. The rest of the sentence differs too: "من" must stand
 * before the member from whom the right is taken.
 */
const TOOK = ['سحب', 'سحبت'] as const;
const FINISHED = ['أنجز', 'أنجزت'] as const;
const SENT = ['أرسل', 'أرسلت'] as const;
const MENTIONED = ['ذكر', 'ذكرت'] as const;
const JOINED = ['انضمّ', 'انضمّت'] as const;
const MADE = ['أجرى', 'أجرت'] as const;
const DISABLED = ['عطّل', 'عطّلت'] as const;
const ENABLED = ['فعّل', 'فعّلت'] as const;

/**
 * Shared by the entries `joined` in `rows.user_organization_associations` and in `group`, so both
 * read the same. The actor is the one who joined, so the sentence needs no `{member}`.
 */
const JOINED_TEAM = did(JOINED, 'إلى الفريق الطبي');
/**
 * The placeholders have the names of the properties that `moneyChange` in `Money.tsx` returns, so
 * renaming one side requires renaming the other. It contains no verb or actor, so it fits both the
 * gendered sentences and the plain string for amounts in another currency.
 */
const FROM_TO = 'من {oldAmount} إلى {newAmount}';

/**
 * The sentences of the change history. Each stays whole when `prepare` takes out what is not known: the actor (for
 * changes that stand below a headline), an amount with its "بمبلغ", or what stands in parentheses or after a colon.
 * "المريض" before a patient's name follows the patient: see `agree` in `renderSentence.tsx`.
 */
export const COPY = {
  legacyBy: 'بواسطة',
  unknownPatient: '(بلا اسم)',
  unknownTreatment: 'معالجة',
  unknownWallet: 'محفظة غير معروفة',
  generic: { emptyValue: 'غير محدّد' },
  genericRow: {
    withTitle: {
      insert: did(ADDED, '{resource} {title}'),
      update: did(EDITED, '{resource} {title}'),
      delete: did(DELETED, '{resource} {title}'),
    },
    withoutTitle: {
      insert: did(ADDED, '{resource}'),
      update: did(EDITED, '{resource}'),
      delete: did(DELETED, '{resource}'),
    },
    noChanges: {
      withTitle: did(SAVED, '{resource} {title} دون أي تغيير'),
      withoutTitle: did(SAVED, '{resource} دون أي تغيير'),
    },
    archived: did(ARCHIVED, '{resource} {title}'),
    unarchived: did(CANCELLED, 'أرشفة {resource} {title}'),
  },
  rows: {
    files: { collections: { patient_document: 'مستندًا لمريض', profile_picture: 'صورة شخصية' } },
    treatments: {
      insert: did(ADDED, 'معالجة {treatmentType} للمريض {patient} بمبلغ {amount}'),
      delete: did(DELETED, 'معالجة {treatmentType} للمريض {patient}'),
      updateAmount: did(CHANGED, `مبلغ {treatmentType} للمريض {patient} ${FROM_TO}`),
      updateGeneric: did(EDITED, 'معالجة {treatmentType} للمريض {patient}'),
    },
    patient_profiles: {
      insert: did(ADDED, 'المريض {patient}'),
      delete: did(DELETED, 'المريض {patient}'),
      archived: did(ARCHIVED, 'المريض {patient}'),
      unarchived: did(CANCELLED, 'أرشفة المريض {patient}'),
      updateGeneric: did(EDITED, 'بيانات المريض {patient}'),
    },
    patient_phone_numbers: {
      insert: did(ADDED, 'رقم الهاتف {phone} للمريض {patient}'),
      delete: did(DELETED, 'رقم الهاتف {phone} للمريض {patient}'),
      updateGeneric: did(EDITED, 'رقم هاتف المريض {patient}: {phone}'),
    },
    lab_work_items: {
      insert: did(ADDED, 'عملًا مخبريًّا إلى {treatmentType} للمريض {patient}'),
      delete: did(DELETED, 'عملًا مخبريًّا من {treatmentType} للمريض {patient}'),
      updateStatus: did(CHANGED, 'حالة العمل المخبري للمريض {patient} إلى «{status}»'),
      updateAmount: did(CHANGED, `مبلغ العمل المخبري للمريض {patient} ${FROM_TO}`),
    },
    patient_appointments: {
      insert: did(BOOKED, 'موعدًا للمريض {patient} {date}'),
      delete: did(DELETED, 'موعد المريض {patient}'),
      cancelled: did(CANCELLED, 'موعد المريض {patient} {date}'),
      uncancelled: did(TOOK_BACK, 'عن إلغاء موعد المريض {patient} {date}'),
      statusChanged: did(CHANGED, 'حالة موعد المريض {patient} إلى «{status}»'),
      updateGeneric: did(EDITED, 'موعد المريض {patient}'),
    },
    treatment_discounts: {
      insert: did(ADDED, 'خصمًا ({value}) على معالجة {treatmentType} للمريض {patient}'),
      delete: did(CANCELLED, 'الخصم ({value}) على معالجة {treatmentType} للمريض {patient}'),
      update: did(EDITED, 'الخصم على معالجة {treatmentType} للمريض {patient}'),
    },
    default_wallet_names: {
      rename: did(NAMED, '{wallet} باسم «{name}»'),
      reset: did(GAVE_BACK, 'إلى {wallet} اسمها الأصلي'),
    },
    other_currency_amounts: {
      insert: 'أُضيف المبلغ بعملة أخرى: {amount}',
      delete: 'حُذف المبلغ بعملة أخرى: {amount}',
      updateAmount: `تغيّر المبلغ بعملة أخرى ${FROM_TO}`,
    },
    transactions: {
      insertWithPatient: did(RECORDED, '{kind} {patient} بمبلغ {amount}'),
      insertWithoutPatient: did(RECORDED, '{kind} بمبلغ {amount}'),
      creditDeposit: did(RECORDED, 'إيداعًا في رصيد المريض {patient} بمبلغ {amount}'),
      creditApplied: did(PAID, 'معالجة {treatmentType} من رصيد المريض {patient} بمبلغ {amount}'),
      creditAppliedUnnamed: did(PAID, 'معالجة من رصيد المريض {patient} بمبلغ {amount}'),
      delete: did(DELETED, '{kind} بمبلغ {amount}'),
      deleteWithPatient: did(DELETED, '{kind} {patient} بمبلغ {amount}'),
      updateAmount: did(CHANGED, `مبلغ {kind} ${FROM_TO}`),
      updateAmountWithPatient: did(CHANGED, `مبلغ {kind} {patient} ${FROM_TO}`),
      updateGeneric: did(EDITED, '{kind}'),
      updateGenericWithPatient: did(EDITED, '{kind} {patient}'),
    },
    paymentShare: {
      creditDeposit: '{amount} إلى رصيد المريض',
      removedCreditDeposit: '{amount} كانت في رصيد المريض',
      creditApplied: '{amount} من رصيد المريض لمعالجة {treatmentType}',
      removedCreditApplied: '{amount} كانت من رصيد المريض لمعالجة {treatmentType}',
      creditAppliedUnnamed: '{amount} من رصيد المريض لإحدى المعالجات',
      removedCreditAppliedUnnamed: '{amount} كانت من رصيد المريض لإحدى المعالجات',
      toTreatment: '{amount} لمعالجة {treatmentType}',
      removedToTreatment: '{amount} كانت لمعالجة {treatmentType}',
      toUnnamedTreatment: '{amount} لإحدى المعالجات',
      removedToUnnamedTreatment: '{amount} كانت لإحدى المعالجات',
      toLabWork: '{amount} لعمل مخبري',
      removedToLabWork: '{amount} كانت لعمل مخبري',
      unassigned: '{amount} دون تحديد معالجة',
      removedUnassigned: '{amount} كانت دون تحديد معالجة',
    },
    /** For records that belong to a patient or to one of their treatments. */
    ofPatient: {
      insert: did(ADDED, '{resource} {title} إلى ملف المريض {patient}'),
      update: did(EDITED, '{resource} {title} في ملف المريض {patient}'),
      delete: did(DELETED, '{resource} {title} من ملف المريض {patient}'),
    },
    ofTreatment: {
      insert: did(ADDED, '{resource} {title} إلى معالجة {treatmentType} للمريض {patient}'),
      update: did(EDITED, '{resource} {title} في معالجة {treatmentType} للمريض {patient}'),
      delete: did(DELETED, '{resource} {title} من معالجة {treatmentType} للمريض {patient}'),
    },
    ofService: {
      insert: did(ADDED, '{resource} {title} إلى خدمة {service}'),
      update: did(EDITED, '{resource} {title} في خدمة {service}'),
      delete: did(DELETED, '{resource} {title} من خدمة {service}'),
    },
    patient_appointment_status_events: {
      insert: did(MENTIONED, 'سبب تغيير حالة موعد المريض {patient}: {reason}'),
    },
    todos: {
      completed: did(FINISHED, 'المهمة {title}'),
      reopened: did(GAVE_BACK, 'فتح المهمة {title}'),
    },
    permission_overrides: {
      allow: did(GAVE, 'العضو {member} صلاحية: {right}'),
      deny: did(TOOK, 'من العضو {member} صلاحية: {right}'),
      reset: did(GAVE_BACK, 'صلاحية العضو {member} إلى ما يتيحه دوره: {right}'),
    },
    /** For rights below a headline: who joins has them from the invitation, and gave nobody any. */
    changedRights: {
      allow: 'أُعطي العضو {member} صلاحية: {right}',
      deny: 'سُحبت من العضو {member} صلاحية: {right}',
      reset: 'أُعيدت صلاحية العضو {member} إلى ما يتيحه دوره: {right}',
    },
    user_organization_associations: {
      insert: did(ADDED, 'العضو {member} إلى الفريق الطبي'),
      delete: did(DELETED, 'العضو {member} من الفريق الطبي'),
      joined: JOINED_TEAM,
      disabled: did(DISABLED, 'عضوية {member}'),
      enabled: did(ENABLED, 'عضوية {member}'),
      roles: did(CHANGED, 'دور العضو {member}'),
      update: did(EDITED, 'عضوية {member}'),
    },
    user_organization_invites: {
      insert: did(SENT, 'دعوة إلى {member} للانضمام إلى الفريق الطبي'),
      update: did(EDITED, 'دعوة {member} للانضمام إلى الفريق الطبي'),
      delete: did(DELETED, 'دعوة {member} للانضمام إلى الفريق الطبي'),
    },
  },
  /** Words that stand in for unknown names. */
  someone: { member: '(بلا اسم)', payee: 'أحد أعضاء الفريق الطبي', invited: 'عضو جديد', lab: 'مخبر', record: 'سجلًّا' },
  /** Nouns for transactions by kind; those in `ofPatient` are followed by the patient's name. */
  money: {
    ofPatient: {
      paid_by_patient_to_organization: 'دفعة من المريض',
      paid_by_patient_as_credit: 'عملية إيداع في رصيد المريض',
      patient_credit_applied_to_treatment: 'عملية تسديد من رصيد المريض',
      paid_by_organization_to_organization_member: 'دفعة إلى {payee} عن معالجة المريض',
      paid_by_organization_as_expense: 'نفقة ({category}) على معالجة المريض',
      other: 'معاملة مالية للمريض',
    },
    alone: {
      paid_by_patient_to_organization: 'دفعة من مريض',
      paid_by_patient_as_credit: 'عملية إيداع في رصيد مريض',
      patient_credit_applied_to_treatment: 'عملية تسديد من رصيد مريض',
      paid_by_organization_to_organization_member: 'دفعة إلى {payee}',
      paid_by_organization_as_expense: 'نفقة ({category})',
      added_to_organization_capital: 'عملية إيداع في {wallet}',
      deducted_from_organization_capital: 'عملية سحب من {wallet}',
      transferred_out_of_wallet: 'عملية تحويل من {wallet}',
      transferred_into_wallet: 'عملية تحويل إلى {wallet}',
      other: 'معاملة مالية',
    } satisfies Record<TransactionKind | 'other', string>,
  },
  group: {
    payment: {
      insert: {
        patient_payment: did(RECORDED, 'دفعة من المريض {patient}'),
        lab_payment: did(RECORDED, 'دفعة إلى {lab}'),
        credit_settlement: did(RECORDED, 'تسديدًا من رصيد المريض {patient}'),
        credit_conversion: did(MOVED, 'مبلغًا إلى رصيد المريض {patient}'),
        wallet_transfer: did(MOVED, '{amount} من {from} إلى {to} ({received})'),
        member_payout: did(RECORDED, 'دفعة إلى {payee}'),
        member_payout_unnamed: did(RECORDED, 'دفعة لأحد أعضاء الفريق الطبي'),
        other: did(RECORDED, 'دفعة'),
      } satisfies Record<PaymentGroupKind | 'member_payout_unnamed' | 'other', GenderedText>,
      delete: did(DELETED, '{payment}'),
      deleteWalletTransfer: did(DELETED, 'تحويل {amount} من {from} إلى {to} ({received})'),
      /** The words for `{payment}` in `delete`. */
      payments: {
        patient_payment: 'دفعة من المريض {patient}',
        lab_payment: 'دفعة إلى {lab}',
        credit_settlement: 'تسديدًا من رصيد المريض {patient}',
        credit_conversion: 'تحويل مبلغ إلى رصيد المريض {patient}',
        member_payout: 'دفعة إلى {payee}',
        other: 'دفعة',
      } satisfies Record<Exclude<PaymentGroupKind, 'wallet_transfer'> | 'other', string>,
    },
    transferEdited: did(EDITED, 'التحويل من {from} إلى {to}'),
    /** For several records, which `{things}` counts. */
    recorded: did(RECORDED, '{things}'),
    added: did(ADDED, '{things}'),
    edited: did(EDITED, '{things}'),
    deleted: did(DELETED, '{things}'),
    archived: did(ARCHIVED, '{things}'),
    unarchived: did(CANCELLED, 'أرشفة {things}'),
    /** The pieces of which `{things}` is made. */
    and: ' و',
    moreThan: 'أكثر من',
    ofPatient: '{things} للمريض {patient}',
    byPatient: '{things} من المريض {patient}',
    ofService: { added: '{things} إلى خدمة {service}', deleted: '{things} من خدمة {service}' },
    inService: '{things} في خدمة {service}',
    /** `{things}` for a record that was added or deleted together with others. */
    together: {
      patient_profiles: 'المريض {patient} مع {others}',
      treatments: 'معالجة {treatmentType} للمريض {patient} مع {others}',
      patient_appointments: 'موعدًا للمريض {patient} مع {others}',
    },
    joined: JOINED_TEAM,
    rights: did(CHANGED, 'صلاحيات العضو {member}'),
    memberHours: did(CHANGED, 'أوقات دوام العضو {member}'),
    statusWithReason: did(CHANGED, 'حالة موعد المريض {patient} مع ذكر السبب'),
    patient: did(EDITED, 'بيانات المريض {patient}'),
    treatment: did(EDITED, 'معالجة {treatmentType} للمريض {patient}'),
    clinicHours: did(CHANGED, 'أوقات دوام العيادة'),
    changes: did(MADE, '{changes} في {areas}'),
    changesOfPatient: did(MADE, '{changes} في سجلّ المريض {patient}'),
  },
} as const satisfies Copy;

/**
 * Used with `satisfies`, this checks that every leaf of `COPY` is a text, at any depth, while `as
 * const` keeps the exact keys. A plain annotation would widen the keys to `string`, and the
 * lookups by `keyof typeof` would lose their checking.
 */
type Copy = { [key: string]: GenderedText | Copy };

/** Chooses the form for the actor's gender; the masculine one if that is unknown. */
export { forReader as pick } from '#/library/user/gendered';
/**
 * Lets components take the type from the same module as the sentences, as `GenericRowLine.tsx`
 * does.
 */
export type { ReaderGender };

/**
 * What is known about one added or deleted transaction. The flags say whether a value is available
 * for a placeholder, not what it is, so the choice of a template stays free of rendering.
 */
type TransactionFacts = {
  operation: 'INSERT' | 'DELETE';
  /**
   * Any string is accepted, not just a `TransactionKind`. A kind without a credit direction takes
   * the general wording.
   */
  kind: string | null;
  /** Whether it is listed below the payment of which it is a part. */
  inPaymentGroup: boolean;
  /**
   * Matters just for a transaction outside a payment; `shareOf` doesn't read it.
   */
  hasPatient: boolean;
  /**
   * Tells a treatment whose name is unknown from no treatment at all: "لإحدى المعالجات" against
   * "دون تحديد معالجة". Only the wording for parts of a payment makes this distinction.
   */
  hasTreatment: boolean;
  /**
   * Enough by itself to choose a wording with the treatment's name: `hasTreatment` isn't checked
   * as well.
   */
  hasTreatmentName: boolean;
  /**
   * Considered last, when neither credit nor a treatment describes the part.
   */
  hasLabWork: boolean;
};

/**
 * A sentence has gendered forms, as it has a verb and an actor. A share is a plain string that
 * begins with the amount, to be listed below the payment's headline. Callers must check `type`
 * before they treat the template as either.
 */
type LineChoice = { type: 'sentence'; template: GenderedText } | { type: 'share'; template: string };

/**
 * Names the entry of `paymentShare` for an added part of a payment. The inferred return type is
 * the union of these literal names, on which `removed` and the lookup in `COPY` rely; annotating
 * it as `string` would lose the check that each entry exists.
 */
const shareOf = ({ kind, hasTreatment, hasTreatmentName, hasLabWork }: TransactionFacts) => {
  // 1 stands for money paid into the patient's credit, and -1 for credit spent on a treatment. A
  // kind for which no direction is found gives undefined, and the facts about treatment and lab
  // work decide.
  const credit = kindOfMoney(kind)?.credit;
  // Must come before the treatment checks: a deposit that also carries a treatment's name still
  // went to the credit.
  if (credit === 1) return 'creditDeposit';
  if (credit === -1) return hasTreatmentName ? 'creditApplied' : 'creditAppliedUnnamed';
  // From here on, the most specific known fact wins. With a treatment's name and lab work, the
  // result is `toTreatment`; with an unnamed treatment and lab work, `toUnnamedTreatment`.
  if (hasTreatmentName) return 'toTreatment';
  if (hasTreatment) return 'toUnnamedTreatment';
  return hasLabWork ? 'toLabWork' : 'unassigned';
};

/**
 * Turns the key for an added part into the key for a deleted one: `toLabWork` becomes
 * `removedToLabWork`. The cast repeats in types what the string operations do at runtime, and the
 * compiler doesn't compare the two, so they must change together. A new share needs an entry under
 * both names in `paymentShare`.
 */
const removed = <Share extends string>(share: Share) =>
  `removed${share.charAt(0).toUpperCase()}${share.slice(1)}` as `removed${Capitalize<Share>}`;

/** The sentence for one transaction; null for one that was deleted by itself. */
export const transactionLineTemplate = (facts: TransactionFacts): LineChoice | null => {
  const { operation, kind, inPaymentGroup, hasPatient, hasTreatmentName } = facts;
  // Comes before the check for deletions, because a deleted part still gets its line below the
  // headline, worded in the past with "كانت".
  if (inPaymentGroup) {
    const share = shareOf(facts);
    return { type: 'share', template: COPY.rows.paymentShare[operation === 'DELETE' ? removed(share) : share] };
  }
  if (operation === 'DELETE') return null;
  const sentences = COPY.rows.transactions;
  // Without the declared return type, `type` would widen to `string` and the result would no
  // longer fit `LineChoice`.
  const sentence = (template: GenderedText): LineChoice => ({ type: 'sentence', template });
  const credit = kindOfMoney(kind)?.credit;
  // The deposit sentence names the patient. Without one, a deposit goes on to the last line and
  // reads as `{kind}` with its amount.
  if (credit === 1 && hasPatient) return sentence(sentences.creditDeposit);
  // Spent credit has a wording of its own with or without the treatment's name, so this branch
  // always returns.
  if (credit === -1) return sentence(hasTreatmentName ? sentences.creditApplied : sentences.creditAppliedUnnamed);
  // A treatment's name doesn't count here: a patient's ordinary payment gets `insertWithPatient`
  // even if the treatment is known. With the noun for that kind it reads "سجّل {actor} دفعة من
  // المريض {patient} بمبلغ {amount}".
  return sentence(hasPatient ? sentences.insertWithPatient : sentences.insertWithoutPatient);
};

type PaymentFacts = { operation: 'INSERT' | 'DELETE'; kind: string | null; hasPayee: boolean };

/**
 * Chooses the headline for a whole payment, whose parts `transactionLineTemplate` words as shares.
 * It always returns a template, also for a null or unknown kind.
 */
export const paymentHeadlineTemplate = ({ operation, kind, hasPayee }: PaymentFacts): GenderedText => {
  const { insert, delete: deleted, deleteWalletTransfer } = COPY.group.payment;
  // A wallet transfer has a full sentence for its deletion, with both wallets and amounts. The
  // other kinds share one template, whose `{payment}` takes its words from `payments`; that is why
  // `payments` has no entry for transfers.
  if (operation === 'DELETE') return kind === 'wallet_transfer' ? deleteWalletTransfer : deleted;
  // Must precede the lookup below, which would find `member_payout` and return the sentence that
  // needs `{payee}`.
  if (kind === 'member_payout' && !hasPayee) return insert.member_payout_unnamed;
  // `Object.hasOwn` is what makes the cast valid: a kind such as "constructor" would otherwise
  // return an inherited function instead of a template. Null, an empty string and unknown kinds
  // get the plain "دفعة" of `other`.
  return kind && Object.hasOwn(insert, kind) ? insert[kind as keyof typeof insert] : insert.other;
};
