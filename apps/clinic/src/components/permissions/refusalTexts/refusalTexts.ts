/*
 * Maps the reasons for a refusal to Arabic texts. `pickPrimaryReason` reduces the list to one
 * reason, and that alone decides the wording, so several reasons never give a mixed message.
 * `permissionHelpFor` has texts of its own for a missing right and reuses `refusalTextsFor` for
 * the rest.
 */
import { type AbilityReason, READ_ONLY_TEXTS } from '@quorvelane/domain/permissions';
import { pickPrimaryReason } from '#/library/permissions/pickPrimaryReason';
import { formatDeletionDateAr } from '#/utils/arabicCounts';
import type { PermissionHelpPayload } from '../protectedUiCopy';

type RefusalTexts = { title: string; body: string; tooltip: string };

export const refusalTextsFor = (reasons: readonly AbilityReason[], locale: string): RefusalTexts => {
  const reason = pickPrimaryReason(reasons);
  switch (reason?.type) {
    case 'record_state':
      return { ...READ_ONLY_TEXTS, tooltip: READ_ONLY_TEXTS.body };
    case 'org_state': {
      const date = formatDeletionDateAr(reason.scheduledFor, locale);
      return {
        title: `ستُحذف هذه العيادة في ${date}`,
        body: 'العيادة للقراءة فقط حتى موعد الحذف، لأن مالكها الوحيد طلب حذف حسابه. لن تُحذف العيادة إذا ألغى المالك طلبه أو عيّن مالكًا آخر لها.',
        tooltip: `العيادة للقراءة فقط — ستُحذف في ${date}`,
      };
    }
    // Codes other than `offline` read as a first sync that is still running.
    case 'connectivity':
      return reason.code === 'offline'
        ? {
            title: 'أنت غير متصل بالإنترنت',
            body: 'هذا الإجراء يتطلب اتصالاً بالإنترنت. يرجى إعادة الاتصال.',
            tooltip: 'هذا الإجراء يتطلب اتصالاً بالإنترنت',
          }
        : {
            title: 'جاري المزامنة',
            body: 'يرجى الانتظار حتى تكتمل المزامنة الأولى.',
            tooltip: 'جاري المزامنة الأولى',
          };
    // Takes a missing right, and also the case that no reason was picked, so that a refusal is
    // never without a text.
    default:
      return {
        title: 'ليس لديك صلاحية',
        body: 'ليس لديك صلاحية لتنفيذ هذا الإجراء. تواصل مع المالك.',
        tooltip: 'ليس لديك صلاحية لتنفيذ هذا الإجراء',
      };
  }
};

const peopleLabels = {
  members: 'يمكن لهؤلاء الزملاء تنفيذ هذا الإجراء:',
  owners: 'اطلب هذه الصلاحية من أحد مالكي العيادة:',
  generic: 'اطلب هذه الصلاحية من مالك العيادة.',
};

export const permissionHelpFor = (reasons: readonly AbilityReason[], locale: string): PermissionHelpPayload => {
  if (pickPrimaryReason(reasons)?.type === 'permission') {
    return {
      triggerLabel: 'اطلب الصلاحية',
      title: 'صلاحيّاتك غير كافية',
      description: 'لا تملك صلاحية تنفيذ هذا الإجراء. يمكنك طلب هذه الصلاحية ممّن يملكها في عيادتك.',
      peopleLabel: (tier) => peopleLabels[tier],
      emptyLabel: 'تواصل مع مالك العيادة لطلب هذه الصلاحية.',
    };
  }
  // Reasons other than a missing right get no line about people to ask. The body serves twice, as
  // the description and as the text for an empty list.
  const { title, body } = refusalTextsFor(reasons, locale);
  return { triggerLabel: title, title, description: body, peopleLabel: () => '', emptyLabel: body };
};
