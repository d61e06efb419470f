/*
 * Maps the name of a dialog to its title and content and shows it in a layer. The page keeps the
 * name in its state; null means that nothing is open, and an object stands for a factor whose
 * activation is to be completed. The contents receive the same callbacks, plus whatever parts of
 * the page's data they need.
 */
import type { Factor } from '@supabase/auth-js';
import type { ComponentType } from 'react';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { AddEmailDialogContent } from './AddEmailDialogContent';
import { AddPhoneDialog } from './AddPhoneDialog';
import { ChangeEmailDialog } from './ChangeEmailDialog';
import { ChangePasswordDialog } from './ChangePasswordDialog';
import type { DialogProps } from './dialogParts';
import { ResumeFactorDialog } from './ResumeFactorDialog';
import { ResumePhoneFactorDialog } from './ResumePhoneFactorDialog';
import { SetupAuthenticatorDialog } from './SetupAuthenticatorDialog';
import { SetupPasskeyDialog } from './SetupPasskeyDialog';
import { SetupPhoneFactorDialog } from './SetupPhoneFactorDialog';
import type { SecuritySettingsData } from './securityData';

type Props = DialogProps & { data: SecuritySettingsData };

/**
 * Serves both `email` and `pendingEmail`, which differ only in title. `data` is spread last, so
 * its fields would win over props of the same name.
 */
const ChangeEmail = ({ data, ...props }: Props) => <ChangeEmailDialog {...props} {...data} />;

/**
 * `satisfies` checks the entries but keeps their exact keys, from which `SecurityDialogName` is
 * derived. A new entry here thus becomes a valid name at once.
 */
const dialogs = {
  addEmail: {
    title: 'إضافة بريد إلكتروني',
    content: ({ data, ...props }: Props) => <AddEmailDialogContent {...props} />,
  },
  email: { title: 'تغيير البريد الإلكتروني', content: ChangeEmail },
  pendingEmail: { title: 'تأكيد البريد الإلكتروني', content: ChangeEmail },
  password: {
    title: 'تغيير كلمة المرور',
    content: ({ data, ...props }: Props) => <ChangePasswordDialog {...props} hasCurrentPassword={data.hasPassword} />,
  },
  phone: {
    title: 'إضافة رقم هاتف',
    content: ({ data, ...props }: Props) => <AddPhoneDialog {...props} present={data.phone} factors={data.factors} />,
  },
  totp: { title: 'إضافة تطبيق مصادقة', content: SetupAuthenticatorDialog },
  phoneFactor: { title: 'إضافة رسالة واتساب', content: SetupPhoneFactorDialog },
  passkey: { title: 'إضافة مفتاح مرور', content: SetupPasskeyDialog },
} satisfies Record<string, { title: string; content: ComponentType<Props> }>;

/** A dialog of the page; `resume` is a second factor that hasn't been activated yet. */
export type SecurityDialogName = keyof typeof dialogs | { resume: Factor };

export function SecurityDialog({ name, ...props }: Props & { name: SecurityDialogName | null }) {
  // Returning nothing unmounts the content, so a dialog that is opened again starts from its first
  // step.
  if (!name) return null;
  if (typeof name === 'object') {
    const { id, factor_type } = name.resume;
    // A phone needs a new message before its code can be entered. The other branch asks for a code
    // straight away, which fits an authenticator application.
    const Resume = factor_type === 'phone' ? ResumePhoneFactorDialog : ResumeFactorDialog;
    return (
      <ResponsiveLayer title="إكمال التفعيل" isOpen onClose={props.onClose}>
        <Resume factorId={id} {...props} />
      </ResponsiveLayer>
    );
  }
  const { title, content: Content } = dialogs[name];
  return (
    <ResponsiveLayer title={title} isOpen onClose={props.onClose}>
      <Content {...props} />
    </ResponsiveLayer>
  );
}
