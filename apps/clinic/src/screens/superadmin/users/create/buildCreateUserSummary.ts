/*
 * Turns the account form's values into labelled rows of text, without fetching or keeping
 * anything. The caller passes in the lookups that turn a clinic's id and a role into names. Rows
 * that don't apply are written as false in their place and dropped at the end, so the list below
 * also shows the order of the result.
 */
import type { CreateUserFormValues } from '@quorvelane/superadmin-db/accountForms';
import type { SummaryRow } from '#/screens/superadmin/frame/SummaryRows';

type Names = { clinicName: (id: string) => string | undefined; roleLabel: (role: string) => string };

const MISSING = '—';

/**
 * An unconfirmed contact counts as empty, although its value has text.
 */
const confirmedRow = (key: string, label: string, isConfirmed: boolean): SummaryRow => ({
  key,
  label,
  value: isConfirmed ? 'نعم' : 'لا — سيُطلب التأكيد',
  isEmpty: !isConfirmed,
});

/** The rows of the wizard's last step, which sums up the account that is about to be created. */
export const buildCreateUserSummary = (
  values: CreateUserFormValues,
  { clinicName, roleLabel }: Names,
): SummaryRow[] => {
  const { hasEmail, hasPhone, organizationMode: mode } = values;
  const name = [values.firstName, values.lastName]
    .map((part) => part.trim())
    .filter(Boolean)
    .join(' ');
  // These are functions so that only the chosen mode's text is built: the clinic is looked up in
  // the mode 'existing' alone.
  const clinics = {
    none: () => 'بلا عيادة',
    existing: () => clinicName(values.organizationId ?? '') || MISSING,
    new: () => `عيادة جديدة: ${values.organizationName.trim() || MISSING}`,
  };
  // For the contacts, isEmpty follows the switch and not the text: with hasEmail on and a blank
  // address, the row shows the dash but isn't marked empty.
  const rows: (SummaryRow | false)[] = [
    { key: 'name', label: 'الاسم', value: name || MISSING, isEmpty: !name },
    {
      key: 'email',
      label: 'البريد الإلكتروني',
      value: hasEmail ? values.email.trim() || MISSING : 'بلا بريد إلكتروني',
      isEmpty: !hasEmail,
    },
    hasEmail && confirmedRow('emailConfirmed', 'البريد مؤكَّد', values.autoConfirmEmail),
    {
      key: 'phone',
      label: 'رقم الهاتف',
      value: hasPhone ? values.phone.trim() || MISSING : 'بلا رقم هاتف',
      isEmpty: !hasPhone,
    },
    hasPhone && confirmedRow('phoneConfirmed', 'الهاتف مؤكَّد', values.autoConfirmPhone),
    { key: 'clinic', label: 'العيادة', value: clinics[mode](), isEmpty: mode === 'none' },
    mode !== 'none' && {
      key: 'roles',
      label: 'الأدوار',
      value: values.roles.map(roleLabel).join(' · ') || MISSING,
      isEmpty: values.roles.length === 0,
    },
  ];
  return rows.filter((row) => row !== false);
};
