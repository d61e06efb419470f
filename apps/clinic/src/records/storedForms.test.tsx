import type { TransactionKind } from '@quorvelane/domain/transactionKinds';
import { act, screen, waitFor } from '@testing-library/react';
import type { FormApi } from 'final-form';
import type { ComponentProps, ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { isCustomWalletsEnabled$, isTasksRemindersEnabled$ } from '../library/flags/featureFlags';
import { PermissionCheckerContext } from '../library/permissions/permissionChecker';
import { type UserContextValue, UserProvider } from '../library/user/userContext';
import { Temporal } from '../utils/plainDates';
import { AppointmentRecordFormLayer } from './appointments/form/AppointmentRecordFormLayer';
import { FillOutLabServiceFormModal, fillOutLabServiceForm } from './labs/services/fillOutLabServiceForm';
import { TreatmentLabWorkRecordForm } from './labs/TreatmentLabWorkRecordForm';
import { PatientPaymentEditLayer } from './ledger/editing/PatientPaymentEditLayer';
import { PatientRecordFormLayer } from './patients/form/PatientRecordFormLayer';
import { ExpenseLayer } from './payments/expense/ExpenseLayer';
import { MemberTransactionLayer } from './payments/payout/MemberTransactionLayer';
import { FillOutServiceFormModal, fillOutServiceForm } from './services/form/fillOutServiceForm';
import { TaskFormLayer } from './tasks/form/TaskFormLayer';
import { TreatmentRecordFormLayer } from './treatments/form/TreatmentRecordFormLayer';

/** The form that is open. The test fills in its fields by name, whatever they look like. */
const opened = vi.hoisted(() => ({ form: undefined as FormApi | undefined }));
vi.mock('react-final-form', async (load) => {
  const library = await load<typeof import('react-final-form')>();
  return {
    ...library,
    useForm: (name?: string) => {
      opened.form = library.useForm(name) as unknown as FormApi;
      return opened.form;
    },
  };
});

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
const of = { organization_id: 'clinic' };
const sami = { memberId: 'sami', roles: ['doctor'], can: () => true } as unknown as ComponentProps<
  typeof PermissionCheckerContext
>['value'];

beforeEach(async () => {
  localStorage.clear();
  isCustomWalletsEnabled$.set(true);
  isTasksRemindersEnabled$.set(true);
  clinic = await openTestClinic();
  await clinic.insert('organization_preferences', {
    ...of,
    id: 'preferences',
    reminders_enabled: 1,
    enabled_currencies: '["USD","EUR"]',
  });
  for (const id of ['sami', 'omar']) {
    await clinic.insert('user_profiles', { id: `${id}-profile`, user_id: id, first_name: id });
    await clinic.insert('user_organization_associations', { ...of, id, user_id: id, roles: '["doctor"]' });
  }
  await clinic.insert('patient_profiles', { ...of, id: 'rana' }, { ...of, id: 'samer' });
  await clinic.insert('treatment_types', { ...of, id: 'crown' }, { ...of, id: 'filling' });
  const treatment = { patient_profile_id: 'samer', treatment_type_id: 'filling', currency: 'EUR', amount: 900 };
  await clinic.insert('treatments', { ...treatment, id: 'work', assigned_organization_member_id: 'omar' });
  await clinic.insert('chairs', { ...of, id: 'window', name: 'window' });
  await clinic.insert('wallets', { ...of, id: 'euros', name: 'euros', currency: 'EUR' });
  await clinic.insert('expense_categories', { ...of, id: 'materials', name: 'materials' });
  await clinic.insert('labs', { ...of, id: 'noor', name: 'noor' });
  await clinic.insert('lab_services', { ...of, id: 'model', lab_id: 'noor', name: 'model' });
});
afterEach(async () => {
  await clinic.close();
  isTasksRemindersEnabled$.set(false);
  isCustomWalletsEnabled$.set(false);
});

const layer = { isOpen: true, onClose: () => {} };
const [morning, evening] = [new Date(2026, 4, 4, 9).toISOString(), new Date(2026, 4, 4, 19).toISOString()];
const later = new Date(2026, 5, 1, 12).toISOString();
const paid = (kind: TransactionKind) => ({
  id: kind,
  kind,
  amount: 10,
  currency: 'USD',
  due_at: morning,
  paid_at: morning,
});
const EXPENSE = paid('paid_by_organization_as_expense');
const PAYMENT = { ...paid('paid_by_patient_to_organization'), patient_profile_id: 'samer' };
const PAYOUT = paid('paid_by_organization_to_organization_member');

type Case = {
  form: ReactNode;
  /** Opens a form that has a function for that. */
  openForm?: () => unknown;
  save?: string;
  /** By the name of each field: the value that is entered, and the one that is stored, where it differs. */
  fields: Record<string, [entered: unknown, stored?: unknown]>;
};

const CASES: Record<string, Case> = {
  patient: {
    form: <PatientRecordFormLayer {...layer} initialValues={{ id: 'rana' }} />,
    fields: {
      first_name: ['سلمى'],
      last_name: ['الخطيب'],
      phone_numbers: [['+963944123456'], '+963944123456'],
      date_of_birth: ['1990-03-05'],
      gender: ['f'],
      org_local_id: ['1047'],
      address: ['حلب'],
      label_ids: [['vip'], 'vip'],
      note: ['حسّاسية'],
      agreed_to_reminders_at: [morning],
    },
  },
  treatment: {
    form: <TreatmentRecordFormLayer {...layer} patientId="samer" initialValues={{ id: 'work' }} />,
    fields: {
      treatment_type_id: ['crown'],
      involved_teeth: [['Tooth11'], 'Tooth11'],
      label_ids: [['urgent'], 'urgent'],
      amount: [120],
      currency: ['USD'],
      assigned_organization_member_id: ['sami'],
      assigned_organization_member_profit_share: [0.4],
      assigned_organization_member_expense_share: [0.25],
      starts_at: [morning],
      ends_at: [evening],
      notes: ['لون A2'],
    },
  },
  appointment: {
    form: (
      <AppointmentRecordFormLayer
        {...layer}
        initialValues={{ id: 'visit', patient_profile_id: 'rana', starts_at: later, ends_at: later }}
      />
    ),
    fields: {
      patient_profile_id: ['samer'],
      treatment_id: ['work'],
      starts_at_date: [Temporal.PlainDate.from('2026-05-04'), morning],
      starts_at_time: [Temporal.PlainTime.from('09:00'), morning],
      duration_hours: [10, evening],
      duration_minutes: [0, evening],
      assigned_organization_member_id: ['omar'],
      assigned_chair_id: ['window'],
      notes: ['دفعة أولى'],
    },
  },
  task: {
    form: <TaskFormLayer {...layer} existingTask={{ id: 'gloves' } as never} />,
    fields: {
      description: ['طلب قفازات'],
      notes: ['وسط'],
      assigned_organization_member_id: ['omar'],
      due_on: [Temporal.PlainDate.from('2026-05-04'), morning],
      due_time: [Temporal.PlainTime.from('09:00'), morning],
      is_completed: [true, expect.stringMatching(/^\d{4}-/)],
      reminders: [[{ id: 'bell', remind_at: evening, is_all_day: false }], evening],
    },
  },
  'lab work': {
    form: (
      <TreatmentLabWorkRecordForm
        {...layer}
        treatmentId="work"
        isOwnTreatment
        toothCount={1}
        editingRow={{ id: 'item', name: 'قديم', lab_id: 'noor' } as never}
      />
    ),
    fields: {
      lab_service_id: ['model'],
      name: ['نموذج'],
      notes: ['لون A2'],
      cost_amount: [35],
      cost_currency: ['EUR'],
    },
  },
  expense: {
    form: <ExpenseLayer {...layer} expense={EXPENSE as never} />,
    fields: {
      expense_category_id: ['materials'],
      treatment_id: ['work'],
      amount: [35],
      currency: ['EUR'],
      wallet_key: ['euros'],
      paid_at: [evening],
      due_at: [later],
      notes: ['قفازات'],
    },
  },
  payment: {
    form: (
      <PatientPaymentEditLayer
        {...layer}
        payment={{ ...PAYMENT, other_currency_amounts: [] } as never}
        isTreatmentGiven={false}
      />
    ),
    fields: {
      treatment_id: ['work'],
      amount: [35],
      currency: ['EUR'],
      wallet_key: ['euros'],
      paid_at: [evening],
      due_at: [later],
      notes: ['نقدًا'],
    },
  },
  payout: {
    form: (
      <MemberTransactionLayer {...layer} memberId="omar" payout={{ ...PAYOUT, other_currency_amounts: [] } as never} />
    ),
    fields: {
      treatment_id: ['work'],
      amount: [35],
      currency: ['EUR'],
      wallet_key: ['euros'],
      paid_at: [evening],
      due_at: [later],
      notes: ['نقدًا'],
    },
  },
  service: {
    form: <FillOutServiceFormModal />,
    openForm: () => fillOutServiceForm({}),
    save: 'save-service',
    fields: {
      name: ['تاج'],
      amount: [140],
      currency: ['EUR'],
      unit: ['tooth'],
      category_id: ['crowns'],
      new_category: [{ id: 'crowns', name: 'تيجان' }, 'تيجان'],
      description: ['زيركون'],
    },
  },
  "lab's service": {
    form: <FillOutLabServiceFormModal />,
    openForm: () => fillOutLabServiceForm({ initialValues: {} }),
    save: 'save-lab-service',
    fields: {
      lab_id: ['salam'],
      new_lab: [{ id: 'salam', name: 'مخبر السلام', values: { name: 'مخبر السلام' } }, 'مخبر السلام'],
      name: ['تاج'],
      default_amount: [140],
      default_currency: ['EUR'],
      unit: ['tooth'],
      category_id: ['crowns'],
      new_category: [{ id: 'crowns', name: 'تيجان' }, 'تيجان'],
      description: ['زيركون'],
    },
  },
};

/** All values that wait to be uploaded to the server. */
const written = async () => {
  const rows = await clinic.powersync.getAll<{ data: string }>('select data from ps_crud');
  return rows.flatMap(({ data }) => Object.values(JSON.parse(data).data ?? {}));
};

it.each(Object.entries(CASES))(
  'stores what every field of the form holds: %s',
  async (_, { form, openForm, save, fields }) => {
    const rows = { patient_profile_id: 'rana', status: 'scheduled', starts_at: later, ends_at: later };
    await clinic.insert('patient_appointments', { ...rows, id: 'visit' });
    await clinic.insert('todos', { ...of, id: 'gloves' });
    for (const row of [EXPENSE, PAYMENT, PAYOUT]) await clinic.insert('transactions', { ...of, ...row });
    await clinic.insert('lab_work_items', { id: 'item', treatment_id: 'work', name: 'قديم' });
    const user = await clinic.show(
      <UserProvider value={{ userId: 'sami' } as UserContextValue}>
        <PermissionCheckerContext value={sami}>{form}</PermissionCheckerContext>
      </UserProvider>,
    );
    await act(async () => void openForm?.());
    const button = await screen.findByTestId(save ?? 'form-save');
    const names = () => opened.form?.getRegisteredFields().filter((name) => !/[[\0]/.test(name)) ?? [];
    await waitFor(() => expect(names().sort()).toEqual(Object.keys(fields).sort()));
    await clinic.powersync.execute('delete from ps_crud');
    await act(async () =>
      opened.form?.batch(() => {
        for (const [name, [entered]] of Object.entries(fields)) opened.form?.change(name as never, entered as never);
      }),
    );
    await user.click(button);
    await waitFor(async () => {
      const values = await written();
      for (const [name, [entered, kept = entered]] of Object.entries(fields)) {
        expect(values, name).toContainEqual(kept);
      }
    });
  },
);
