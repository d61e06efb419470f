/*
 * Writes a clinic's labs, services, labels, expense categories and chairs into a draft and hands
 * back their ids. Each add returns the id of its row, and later rows refer to it, so the order
 * matters: labs before services, categories before the services sorted into them, a service before
 * its steps. Whoever fills the clinic further takes the ids from the returned catalogue instead of
 * looking rows up.
 */
import { CHAIR_COLORS, EXPENSES, LAB_EXPENSES, LABS, PATIENT_LABELS, TREATMENT_LABELS } from './content/clinic.ts';
import { SERVICES, type Service } from './content/services.ts';
import type { Draft } from './draft.ts';
import { sharedServiceId } from './sharedRows.ts';

/**
 * A service of the content list together with the ids of its rows. The stepIds keep the order of
 * the steps and are empty for a service without any; labWork is missing when no lab is involved.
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
  /** By name. */
  expenseCategories: Readonly<Record<string, string>>;
};

const addLabs = ({ add, clinicId: organization_id }: Draft) =>
  LABS.map(({ name, address, phones }) =>
    add('labs', { organization_id, name, address, phone_numbers: JSON.stringify(phones) }),
  );

const addServices = ({ add, clinicId: organization_id }: Draft, labIds: readonly string[]): OfferedService[] => {
  const labCategoryId = add('lab_service_categories', { organization_id, name: 'تعويضات ثابتة ومتحركة' });
  // Maps each category name to its row, added when the name first appears, so services of one
  // category share it.
  const categories = new Map<string, string>();
  for (const { category } of SERVICES) {
    if (!categories.has(category)) {
      categories.set(category, add('treatment_type_categories', { organization_id, name: category }));
    }
  }
  return SERVICES.map((service, index) => {
    const { base, name, category, price, perTooth, minutes, steps = [], lab } = service;
    const unit = perTooth ? 'tooth' : null;
    // A service with a base uses the type that clinics share; any other gets a type of this
    // clinic. Price, length and category lie in the customization in both cases.
    const typeId = base ? sharedServiceId(base) : add('treatment_types', { organization_id, name });
    const customizationId = add('treatment_type_organization_customizations', {
      organization_id,
      treatment_type_id: typeId,
      // A shared service keeps its own name.
      name: base ? null : name,
      category_id: categories.get(category),
      amount: price,
      currency: 'USD',
      unit,
      default_duration_minutes: minutes,
      archived: 0,
    });
    // Each step gets the full length of the service, not a part of it.
    const stepIds = steps.map((step, order) =>
      add('treatment_type_steps', {
        treatment_type_organization_customizations_id: customizationId,
        name: step,
        default_duration_minutes: minutes,
        sort_order: order,
      }),
    );
    // Labs take turns by the position in the whole list, services without lab work included. With
    // two labs, service 7 goes to the second. An empty list gives undefined, and then no service
    // gets lab work.
    const labId = labIds[index % labIds.length];
    if (!lab || !labId) return { ...service, typeId, stepIds };
    const labServiceId = add('lab_services', {
      organization_id,
      lab_id: labId,
      category_id: labCategoryId,
      name: lab.service,
      unit,
      default_amount: lab.price,
      default_currency: 'USD',
    });
    return { ...service, typeId, stepIds, labWork: { labId, labServiceId } };
  });
};

/** What a clinic offers, and the names that it sorts its work and its money by. */
export const addCatalogue = (draft: Draft): Catalogue => {
  const { add, clinicId: organization_id } = draft;
  const labIds = addLabs(draft);
  // The expense categories are keyed by name, so two of the same name would leave only the later
  // id.
  return {
    labIds,
    services: addServices(draft, labIds),
    patientLabels: PATIENT_LABELS.map(([label, hex_color]) =>
      add('patient_profile_labels', { organization_id, label, hex_color }),
    ),
    treatmentLabels: TREATMENT_LABELS.map(([label, hex_color]) =>
      add('treatment_labels', { organization_id, label, hex_color }),
    ),
    expenseCategories: Object.fromEntries(
      [...EXPENSES, LAB_EXPENSES].map(({ name, color }) => [
        name,
        add('expense_categories', { organization_id, name, hex_color: color }),
      ]),
    ),
  };
};

/** A chair for each doctor. */
export const addChairs = ({ add, clinicId: organization_id }: Draft, count: number): string[] =>
  Array.from({ length: count }, (_, index) =>
    add('chairs', {
      organization_id,
      name: `الكرسي ${(index + 1).toLocaleString('ar-SY')}`,
      hex_color: CHAIR_COLORS[index % CHAIR_COLORS.length],
    }),
  );
