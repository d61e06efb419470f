/*
 * Holds an Arabic sentence for each way in which creating or editing an invitation can fail, and
 * picks the wording that suits the reader. The key type joins the server's reasons with keys that
 * exist only in the app. Since the record has to cover that whole union, a reason added to
 * `InviteRefusalReason` fails type checking until it has a sentence here. Callers resolve the
 * record once for a gender and then look up messages by key.
 */
import type { InviteRefusalReason } from '@quorvelane/domain/teamPolicies';
import { type GenderedText, gendered, pickForReader, type ReaderGender } from '#/library/user/gendered';

/**
 * Reasons that the server names are written as in `duplicate_contact`. The others stand for answers without one, and
 * for what the form finds out by itself.
 */
export type InviteErrorKey =
  | 'duplicateContact'
  | 'invalidPhone'
  | 'notFound'
  | 'forbidden'
  | 'badInput'
  | 'createFailed'
  | 'editFailed'
  | 'editForbidden'
  | 'editNoInviteAccess'
  | 'editRoleBeyond'
  | 'editPermissionsBeyond'
  | 'editNoCustomize'
  | 'editSavedBeyond'
  | InviteRefusalReason;

/**
 * Shared by `invalidPhone` and `invalid_phone`, so the reader sees the same sentence whether or
 * not the server named the reason.
 */
const INVALID_PHONE = 'رقم الهاتف غير صالح.';

/**
 * `duplicateContact` and `duplicate_contact` are different entries. The first serves a conflict
 * without a known reason, so its text has to allow for another invitation as well as a member; the
 * second is a named reason and speaks of another invitation only. Entries that tell the reader to
 * do something need `gendered`, with the masculine wording first, as in `حاول` and `حاولي`; a
 * plain string is used where the sentence is the same for both.
 */
const copy: Readonly<Record<InviteErrorKey, GenderedText>> = {
  duplicateContact: 'البريد الإلكتروني أو رقم الهاتف مستعمل في دعوة أخرى أو لدى عضو في العيادة.',
  invalidPhone: INVALID_PHONE,
  notFound: 'لم تعد هذه الدعوة موجودة.',
  forbidden: 'ليست لديك صلاحية إنشاء هذه الدعوة.',
  badInput: gendered(
    'لم تُقبل بيانات الدعوة. راجع الحقول وحاول مرة أخرى.',
    'لم تُقبل بيانات الدعوة. راجعي الحقول وحاولي مرة أخرى.',
  ),
  createFailed: gendered('تعذّر إنشاء الدعوة. حاول مرة أخرى.', 'تعذّر إنشاء الدعوة. حاولي مرة أخرى.'),
  editFailed: gendered('تعذّر حفظ تعديلات الدعوة. حاول مرة أخرى.', 'تعذّر حفظ تعديلات الدعوة. حاولي مرة أخرى.'),
  editForbidden: 'ليست لديك صلاحية تعديل هذه الدعوة.',
  editNoInviteAccess: 'لم تعد لديك صلاحية إضافة أعضاء، فلا يمكنك تعديل الدعوات.',
  editRoleBeyond: 'يمنح دور هذه الدعوة صلاحيات ليست لديك، فلا يمكنك تعديلها.',
  editPermissionsBeyond: 'بعض الصلاحيات المختارة أوسع ممّا يمكنك منحه.',
  editNoCustomize: 'ليست لديك صلاحية تخصيص صلاحيات الدعوات.',
  editSavedBeyond:
    'الصلاحيات المحفوظة في هذه الدعوة أوسع ممّا يمكنك منحه، فلا يمكنك إضافة بريد إلكتروني أو رقم هاتف إليها.',
  expired: 'انتهت صلاحية هذه الدعوة.',
  answered: 'سبق الرد على هذه الدعوة، فلم يعد تعديلها ممكنًا.',
  missing_contact: 'يلزم بريد إلكتروني أو رقم هاتف.',
  invalid_email: 'البريد الإلكتروني غير صالح.',
  invalid_phone: INVALID_PHONE,
  code_invite_contact: 'هذه دعوة برمز، فلا يُضاف إليها بريد إلكتروني أو رقم هاتف.',
  email_already_set: 'لهذه الدعوة بريد إلكتروني من قبل، ولا يمكن تغييره.',
  phone_already_set: 'لهذه الدعوة رقم هاتف من قبل، ولا يمكن تغييره.',
  duplicate_contact: 'توجد دعوة أخرى بالبريد الإلكتروني أو رقم الهاتف نفسه.',
  member_email: 'هذا البريد الإلكتروني لأحد أعضاء العيادة.',
  member_phone: 'رقم الهاتف هذا لأحد أعضاء العيادة.',
  member_disabled_email: 'هذا البريد الإلكتروني لعضو معطَّل. يمكن تفعيله من قائمة الأعضاء.',
  member_disabled_phone: 'رقم الهاتف هذا لعضو معطَّل. يمكن تفعيله من قائمة الأعضاء.',
  member_unavailable_email: 'لا يمكن دعوة صاحب هذا البريد الإلكتروني.',
  member_unavailable_phone: 'لا يمكن دعوة صاحب رقم الهاتف هذا.',
  already_member: 'صاحب هذه الدعوة عضو في العيادة.',
  membership_disabled: 'عضوية صاحب هذه الدعوة معطَّلة. يمكن تفعيلها من قائمة الأعضاء.',
  inviter_left: 'لم يعد مرسل هذه الدعوة عضوًا في العيادة. يلزم إنشاء دعوة جديدة.',
  authorizer_left: 'لم يعد من منح صلاحيات هذه الدعوة عضوًا في العيادة. يلزم إنشاء دعوة جديدة.',
};

/** The error messages for creating and editing invitations, in the form for the reader's gender. */
export const inviteErrorCopy = (gender: ReaderGender) => pickForReader(copy, gender);

/** The messages for a reader of unknown gender. */
export const INVITE_ERROR_AR = inviteErrorCopy(null);
