import {
  CHAIRS,
  EXPENSES,
  LAB_EXPENSES,
  LABS,
  PATIENT_LABELS,
  SERVICES,
  type Service,
  TREATMENT_LABELS,
} from './content/catalogue.ts';
import type { Draft } from './draft.ts';

export type Catalogue = {
  services: (Service & { typeId: string; stepIds: string[]; labServiceId?: string; labId?: string })[];
  chairs: string[];
  patientLabels: string[];
  treatmentLabels: string[];
  expenseCategories: Record<string, string>;
};

/** What a clinic offers and works with. */
export const addCatalogue = ({ add, clinicId }: Draft, { chairs = CHAIRS.length as number } = {}): Catalogue => {
  const clinic = { organization_id: clinicId };

  const labIds = LABS.map(({ name, address, phone }) =>
    add('labs', { ...clinic, name, address, phone_numbers: JSON.stringify([phone]) }),
  );
  const labCategoryId = add('lab_service_categories', { ...clinic, name: 'تعويضات ثابتة ومتحركة' });
  const categories = new Map<string, string>();
  const categoryOf = (name: string) => {
    const known = categories.get(name) ?? add('treatment_type_categories', { ...clinic, name });
    categories.set(name, known);
    return known;
  };

  const services = SERVICES.map((service, index) => {
    const { name, category, price, perTooth, minutes, steps = [], lab, restrictions } = service;
    const unit = perTooth ? 'tooth' : null;
    const typeId = add('treatment_types', {
      ...clinic,
      name,
      restrictions: restrictions ? JSON.stringify(restrictions) : null,
    });
    add('treatment_types_translations', { ...clinic, treatment_type_id: typeId, locale: 'ar_SY', name });
    const customizationId = add('treatment_type_organization_customizations', {
      ...clinic,
      treatment_type_id: typeId,
      name,
      category_id: categoryOf(category),
      amount: price,
      currency: 'USD',
      unit,
      default_duration_minutes: minutes,
      archived: 0,
    });
    const stepIds = steps.map((step, order) =>
      add('treatment_type_steps', {
        treatment_type_organization_customizations_id: customizationId,
        name: step,
        default_duration_minutes: minutes,
        sort_order: order,
      }),
    );
    const labId = lab && labIds[index % labIds.length];
    const labServiceId =
      lab &&
      add('lab_services', {
        ...clinic,
        lab_id: labId,
        category_id: labCategoryId,
        name: lab.service,
        unit,
        default_amount: lab.price,
        default_currency: 'USD',
      });
    return { ...service, typeId, stepIds, labServiceId, labId };
  });

  const named = [...EXPENSES.map(({ name, color }) => [name, color] as const), LAB_EXPENSES];
  return {
    services,
    chairs: Array.from({ length: chairs }, (_, index) => {
      const [name, hex_color] = CHAIRS[index] ?? [`الكرسي ${index + 1}`, CHAIRS[index % CHAIRS.length]?.[1]];
      return add('chairs', { ...clinic, name, hex_color });
    }),
    patientLabels: PATIENT_LABELS.map(([label, hex_color]) =>
      add('patient_profile_labels', { ...clinic, label, hex_color }),
    ),
    treatmentLabels: TREATMENT_LABELS.map(([label, hex_color]) =>
      add('treatment_labels', { ...clinic, label, hex_color }),
    ),
    expenseCategories: Object.fromEntries(
      named.map(([name, hex_color]) => [name, add('expense_categories', { ...clinic, name, hex_color })]),
    ),
  };
};
