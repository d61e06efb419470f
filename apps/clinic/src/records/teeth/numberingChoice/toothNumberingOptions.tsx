/*
 * Builds the choices of a numbering system in two forms: a list with long labels and descriptions,
 * and tiles with short texts and a drawn preview. The tiles are mapped from the list, so both
 * offer the same systems in the same order.
 */
import type { PreferenceOption } from '#/components/preferences/PreferenceHeading';
import type { PreviewTileOption } from '#/components/preferences/PreviewTileChoice';
import type { ToothNumberingSystem } from '../toothIds';
import { ToothNumberingPreview } from './ToothNumberingPreview';
import { TOOTH_NUMBERING_ARABIC_NAME, TOOTH_NUMBERING_SHORT_LABEL } from './toothNumberingTexts';

/** Right-to-left mark: keeps the brackets around Latin letters in place. */
const RLM = '\u200f';

/**
 * The array type doesn't demand an entry for each system: one left out here would still compile,
 * and be absent from the tiles too.
 */
export const TOOTH_NUMBERING_OPTIONS: readonly PreferenceOption<ToothNumberingSystem>[] = [
  {
    value: 'iso_3950',
    label: `نظام الاتحاد العالمي لطب الأسنان${RLM} (FDI)${RLM} (ISO 3950)`,
    description:
      'النظام الدولي الموحّد المستخدم في أوروبا ومعظم دول العالم، ويعتمد على ترقيم ثنائي (رقمين لكل سن) مثل 11، 12، 21، إلخ.',
  },
  {
    value: 'uns',
    label: `نظام الترقيم العالمي - Universal Numbering System${RLM} (UNS)`,
    description:
      'يُستخدم بشكل رئيسي في الولايات المتحدة، ويعتمد على الأرقام من 1 إلى 32 للأسنان الدائمة، ومن A إلى T للأسنان المؤقّتة.',
  },
  {
    value: 'palmer',
    label: `نظام ترقيم Palmer${RLM} (Zsigmondy)`,
    description:
      'يُستخدم كثيرًا في تقويم الأسنان وفي المملكة المتحدة، ويعتمد على رموز الزوايا (┘ └ ┐ ┌) مع أرقام أو حروف تشير لموقع السن.',
  },
];

/**
 * Only the label with "ISO " changes; "UNS" and "Palmer" pass through as they are.
 */
export const TOOTH_NUMBERING_TILES: readonly PreviewTileOption<ToothNumberingSystem>[] = TOOTH_NUMBERING_OPTIONS.map(
  ({ value }) => ({
    value,
    // A non-breaking space, so that narrow tiles don't break the line within "ISO 3950".
    label: TOOTH_NUMBERING_SHORT_LABEL[value].replace('ISO ', 'ISO\u00a0'),
    description: TOOTH_NUMBERING_ARABIC_NAME[value],
    preview: <ToothNumberingPreview numberingSystem={value} />,
  }),
);
