/*
 * Fills a sample clinic with what it offers and sorts by: labs, categories, services with their
 * steps, labels, expense categories and chairs. addCatalogue adds labs and categories first,
 * because the service rows refer to their ids, and returns the ids that later work has to name.
 * Rare services and idle labs are written too, but left out of that result, so nothing can be
 * booked on them through it. addChairs stands apart and answers with functions that give a
 * doctor's chair for a day.
 */
import { CHAIR_COLORS, LAB_EXPENSES, PATIENT_LABELS, TREATMENT_LABELS } from './content/clinic.ts';
import { SERVICES, type Service } from './content/services.ts';
import type { Draft } from './draft.ts';
import { labCost } from './labWork.ts';

/** As in a clinic's own price list, with the price in US dollars. */
export type ListedService = { name: string; category: string; price: number; perTooth: boolean; isArchived: boolean };

/**
 * A service from the content list with the ids of the rows written for it. labWork is absent if
 * the service needs no lab or the clinic has none.
 */
export type OfferedService = Service & {
  typeId: string;
  stepIds: readonly string[];
  labWork?: { labId: string; labServiceId: string };
};

export type Catalogue = {
  services: readonly OfferedService[];
  labIds: readonly string[];
  patientLabels: readonly string[];
  treatmentLabels: readonly string[];
  /** Ids by the names of the categories. */
  expenseCategories: Readonly<Record<string, string>>;
};

/** Adds all labs, and returns the ids of those that get work. */
const addLabs = ({ add, calendar, firstDay, clinicId: organization_id, country }: Draft) => {
  const labIds = country.labs.map(({ name, address, phones }) =>
    add('labs', { organization_id, name, address, phone_numbers: JSON.stringify(phones) }),
  );
  for (const { name, address, phones, closedOn } of country.idleLabs) {
    // closedOn is a day number like firstDay; a closing date counts only if it falls after the
    // first day, and is set to noon.
    const archived_at = closedOn && closedOn > firstDay ? calendar.at(closedOn, 12 * 60) : null;
    add('labs', { organization_id, name, address, phone_numbers: JSON.stringify(phones), archived_at });
  }
  return labIds;
};

type Categories = ReadonlyMap<string, string>;

/**
 * The set drops repeated names, so services that share a category share one row. Names are the
 * keys by which the services find their category's id.
 */
const addCategories = ({ add, clinicId: organization_id }: Draft, names: readonly string[]): Categories =>
  new Map([...new Set(names)].map((name) => [name, add('treatment_type_categories', { organization_id, name })]));

/**
 * Each service becomes a treatment type, the clinic's customization of it with price and duration,
 * and its steps; the steps belong to the customization, not to the type. The order of the calls
 * matters, as each row needs the id of the one before.
 */
const addServices = (draft: Draft, labIds: readonly string[], categories: Categories): OfferedService[] => {
  const { add, calendar, clinicId: organization_id, country } = draft;
  const labCategoryId = add('lab_service_categories', { organization_id, name: 'تعويضات ثابتة ومتحركة' });
  return SERVICES.map((service, index) => {
    const { name, category, price, perTooth, minutes, steps = [], lab } = service;
    const unit = perTooth ? 'tooth' : null;
    const typeId = add('treatment_types', { organization_id, name });
    const customizationId = add('treatment_type_organization_customizations', {
      organization_id,
      treatment_type_id: typeId,
      name,
      category_id: categories.get(category),
      amount: draft.price(price, country.currency, calendar.now),
      currency: country.currency,
      unit,
      default_duration_minutes: minutes,
      archived: 0,
    });
    // Every step gets the service's whole duration, not a share of it: with 30 minutes and two
    // steps, each step takes 30. Their order counts from 0.
    const stepIds = steps.map((step, order) =>
      add('treatment_type_steps', {
        treatment_type_organization_customizations_id: customizationId,
        name: step,
        default_duration_minutes: minutes,
        sort_order: order,
      }),
    );
    // Services go round the labs by their place in the list: with three labs, the service at index
    // 7 goes to the lab at index 1. Without labs the index is NaN and labId undefined, which the
    // next line catches.
    const labId = labIds[index % labIds.length];
    if (!lab || !labId) return { ...service, typeId, stepIds };
    const cost = labCost(draft, lab, 1, calendar.now);
    const labServiceId = add('lab_services', {
      organization_id,
      lab_id: labId,
      category_id: labCategoryId,
      name: lab.service,
      unit,
      default_amount: cost.amount,
      default_currency: cost.currency,
    });
    return { ...service, typeId, stepIds, labWork: { labId, labServiceId } };
  });
};

/**
 * Adds services that stand in the price list, but are done too rarely to appear elsewhere: one on each day from the
 * first on.
 */
const addRareServices = (draft: Draft, services: readonly ListedService[], categories: Categories): void => {
  const { add, calendar, firstDay, clinicId: organization_id, country } = draft;
  for (const [index, { name, category, price, perTooth, isArchived }] of services.entries()) {
    // With a first day of -400, the third service is dated day -398 at ten. past keeps a long list
    // from running beyond now.
    const shared = { organization_id, name, created_at: calendar.past(firstDay + index, 10 * 60) };
    // The inner add runs while this object is being built, so the treatment type exists before the
    // customization that names it.
    add('treatment_type_organization_customizations', {
      ...shared,
      treatment_type_id: add('treatment_types', shared),
      category_id: categories.get(category),
      amount: draft.price(price, country.currency, calendar.now),
      currency: country.currency,
      unit: perTooth ? 'tooth' : null,
      archived: isArchived ? 1 : 0,
    });
  }
};

/** What a clinic offers, and the names that it sorts its work and its money by. */
export const addCatalogue = (draft: Draft, rareServices: readonly ListedService[]): Catalogue => {
  const { add, clinicId: organization_id, country } = draft;
  const labIds = addLabs(draft);
  // Names from both lists go in together: a category used by common and rare services must have
  // one row, and a name left out would give its services no category id.
  const categories = addCategories(
    draft,
    [...SERVICES, ...rareServices].map(({ category }) => category),
  );
  addRareServices(draft, rareServices, categories);
  return {
    labIds,
    services: addServices(draft, labIds, categories),
    patientLabels: PATIENT_LABELS.map(([label, hex_color]) =>
      add('patient_profile_labels', { organization_id, label, hex_color }),
    ),
    treatmentLabels: TREATMENT_LABELS.map(([label, hex_color]) =>
      add('treatment_labels', { organization_id, label, hex_color }),
    ),
    expenseCategories: Object.fromEntries(
      [...country.expenses, LAB_EXPENSES].map(({ name, color }) => [
        name,
        add('expense_categories', { organization_id, name, hex_color: color }),
      ]),
    ),
  };
};

/**
 * A day number counted from today, so the replacement always lies 300 days back.
 */
const CHAIR_REPLACED_ON = -300;

/** A chair for each doctor. The first one's was replaced, and is archived; what was done on it still names it. */
export const addChairs = (draft: Draft, count: number): ((day: number) => string)[] => {
  const { add, calendar, firstDay, clinicId: organization_id, country } = draft;
  // Colours start again from the first when there are more chairs than colours.
  const chairIds = Array.from({ length: count }, (_, index) =>
    add('chairs', {
      organization_id,
      name: `الكرسي ${(index + 1).toLocaleString(country.intlLocale)}`,
      hex_color: CHAIR_COLORS[index % CHAIR_COLORS.length],
    }),
  );
  const archived_at = calendar.at(CHAIR_REPLACED_ON, 9 * 60);
  // A clinic that begins on or after the day of the replacement never had the old chair: replaced
  // is then false and no row is added.
  const replaced =
    firstDay < CHAIR_REPLACED_ON &&
    add('chairs', { organization_id, name: 'الكرسي القديم', hex_color: '#78716c', archived_at });
  // If the clinic began on day -400, the first doctor gets the old chair on day -301 and the new
  // one from day -300 on. The other doctors have the same chair on every day.
  return chairIds.map((id, index) => (day) => (replaced && index === 0 && day < CHAIR_REPLACED_ON ? replaced : id));
};
