/*
 * Holds the Arabic words for update levels and app variants, and builds the line that sums up one
 * release of a capability. That line joins the variant's label, the number of devices that lack
 * the capability, the update that has it and, if there are any, the devices that no such update
 * reaches. Numbers are written by a function that the caller passes in, so this code needs no
 * hook.
 */
import { arabicLine, isolateLtr } from '@quorvelane/domain/arabic';
import type { DistributionVariant, UpdateLevel } from '@quorvelane/domain/clientCapabilities';
import type { CapabilityEntry, CapabilityRelease } from '@quorvelane/superadmin-db/answers';
import type { BadgeTone } from '#/components/Badge';

/**
 * A full Record, so a level added to UpdateLevel doesn't compile until it has an entry here and in
 * the two tables below.
 */
export const LEVEL_LABELS: Record<UpdateLevel, string> = {
  optional: 'اختياري',
  recommended: 'موصى به',
  required: 'إلزامي',
};

export const LEVEL_DESCRIPTIONS: Record<UpdateLevel, string> = {
  optional: 'يُنزَّل التحديث في الخلفية ويُطبَّق عند إعادة فتح التطبيق، دون أي تنبيه.',
  recommended: 'تظهر رسالة متكرّرة تدعو إلى تحديث التطبيق، ويمكن تأجيلها.',
  required: 'يتوقّف استخدام التطبيق حتى يُحدَّث — فقط على الأجهزة التي يتوفّر لها تحديث.',
};

export const LEVEL_ACTION: Record<UpdateLevel, BadgeTone> = {
  optional: 'neutral',
  recommended: 'warning',
  required: 'error',
};

const VARIANT_LABELS: Record<DistributionVariant, string> = {
  'android-play': 'Google Play',
  'android-standalone': 'النسخة المستقلّة (APK)',
  ios: 'App Store',
  web: 'الويب',
  other: 'غير معروف',
};

/** A variant's label, to begin a line with. One that a newer server has added is shown by its key. */
export const variantLabel = (variant: string): string =>
  arabicLine(Object.hasOwn(VARIANT_LABELS, variant) ? VARIANT_LABELS[variant as DistributionVariant] : variant);

export const PRE_REGISTRY_LABEL = 'إصدارات أقدم من سجل التوافق (غير معروفة)';

/**
 * The first match wins, so the order is part of the meaning. With two bundles and store version
 * 1.4.0, the text speaks of the direct update and leaves the version out.
 */
const availabilityOf = ({ variant, store, otaBundles }: CapabilityRelease): string => {
  if (variant === 'web') return 'النسخة المنشورة حاليًا';
  if (otaBundles > 0) return 'متوفّر عبر التحديث المباشر';
  if (!store) return 'لا يوجد إصدار منشور يدعمه';
  // Isolated as left-to-right, or the Arabic around it could reorder the digits and brackets.
  // Either part may be missing and then shows as a question mark.
  const release = isolateLtr(`${store.minVersion ?? '؟'} (${store.minBuildNumber ?? '؟'})`);
  return store.reachedDevices ? `متوفّر من ${release}` : `منشور من ${release}، ولم يصل إلى أي جهاز بعد`;
};

/** How many devices of one variant lack a capability, and which update has it. */
export const describeRelease = (
  release: CapabilityRelease,
  { lacking }: Pick<CapabilityEntry, 'lacking'>,
  sayNumber: (value: number) => string,
): string => {
  const { variant, unfixable } = release;
  // A variant without an entry counts as 0 devices.
  const count = sayNumber(lacking.byVariant[variant] ?? 0);
  const beyondHelp = unfixable > 0 ? ` · لا يصل إليها تحديث يدعمه: ${sayNumber(unfixable)}` : '';
  return `${variantLabel(variant)} — الأجهزة التي لا تدعمه: ${count} · ${availabilityOf(release)}${beyondHelp}`;
};
