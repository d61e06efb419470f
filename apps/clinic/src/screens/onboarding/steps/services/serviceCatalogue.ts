/*
 * Holds the fixed list of dental services that onboarding offers, grouped by category, with names
 * in Arabic. Each service says whether it is priced by the tooth or as a whole, but has no price:
 * that is looked up by its key in the table of suggested prices. A new service therefore needs an
 * entry there too, or it is offered without an amount.
 */
import type { PricingUnit } from '#/records/services/unitPricing';

/**
 * The key becomes the row's id and finds the price, so it has to be unique across all categories,
 * not only within its own.
 */
export type CatalogueService = { key: string; name: string; unit: PricingUnit };
export type CatalogueCategory = { key: string; name: string; services: readonly CatalogueService[] };

const perTooth = (key: string, name: string): CatalogueService => ({ key, name, unit: 'tooth' });
/**
 * A null unit means one price for the whole treatment, however many teeth it involves.
 */
const whole = (key: string, name: string): CatalogueService => ({ key, name, unit: null });

/** The services of most dentists, from which a new clinic can choose. */
export const SERVICE_CATALOGUE: readonly CatalogueCategory[] = [
  {
    key: 'prevention',
    name: 'وقاية',
    services: [whole('cleaning', 'تنظيف وتلميع'), whole('fluoride', 'علاج وقائي بالفلورايد')],
  },
  {
    key: 'restorative',
    name: 'ترميم',
    services: [
      perTooth('composite', 'حشوة تجميلية كمبوزيت'),
      perTooth('amalgam', 'حشوة أملغم'),
      perTooth('inlay', 'ترميم بالإنليه الخزفي'),
    ],
  },
  { key: 'endo', name: 'لبّيّة', services: [perTooth('rct', 'معالجة لبّية / عصب')] },
  {
    key: 'surgery',
    name: 'جراحة',
    services: [
      perTooth('simple-extraction', 'قلع سن بسيط'),
      perTooth('surgical-extraction', 'قلع ضرس عقل جراحي'),
      perTooth('implant', 'زرعة سنية'),
    ],
  },
  {
    key: 'prosthetics',
    name: 'تركيبات',
    services: [
      perTooth('pfm-crown', 'تاج خزفي'),
      perTooth('zirconia-crown', 'تاج زيركون'),
      whole('bridge', 'جسر ثلاثي خزفي'),
      whole('full-denture', 'طقم أسنان كامل'),
      whole('partial-denture', 'طقم أسنان جزئي متحرك'),
    ],
  },
  {
    key: 'cosmetic',
    name: 'تجميل',
    services: [whole('whitening', 'تبييض أسنان بالليزر'), perTooth('veneer', 'فينير خزفي')],
  },
  {
    key: 'ortho',
    name: 'تقويم',
    services: [whole('braces', 'تقويم معدني ثابت'), whole('aligners', 'تقويم شفاف')],
  },
  {
    key: 'pedo',
    name: 'أطفال',
    services: [
      perTooth('primary-filling', 'حشوة سن لبني'),
      perTooth('ssc', 'تلبيس معدني للأسنان اللبنية'),
      perTooth('primary-extraction', 'قلع سن لبني'),
      whole('space-maintainer', 'حافظة مسافة'),
    ],
  },
];
