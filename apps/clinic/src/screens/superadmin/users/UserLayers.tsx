/*
 * Turns the name of a layer into the form that belongs to it, filled from the loaded account. The
 * name is chosen in the actions menu and kept by the page, which renders this component only while
 * a name is set. Each form gets the same basic props, and those that edit existing values also get
 * their initial ones.
 */
import type { UserDetail } from '@quorvelane/superadmin-db/answers';
import { BanUserFormLayer } from '../bans/BanUserFormLayer';
import { UnbanUserFormLayer } from '../bans/UnbanUserFormLayer';
import { AssignToOrganizationFormLayer } from './edit/AssignToOrganizationFormLayer';
import { ChangeEmailFormLayer } from './edit/ChangeEmailFormLayer';
import { EditProfileFormLayer } from './edit/EditProfileFormLayer';
import { SetPasswordFormLayer } from './edit/SetPasswordFormLayer';
import { SetPhoneFormLayer } from './edit/SetPhoneFormLayer';
import { userName } from './userName';

/**
 * A name added here also needs its case in the switch below. Without one the switch ends with no
 * element, and choosing the action would open nothing.
 */
export type UserLayer = 'name' | 'email' | 'phone' | 'password' | 'assign' | 'ban' | 'unban';

type Props = { layer: UserLayer; user: UserDetail; onClose: () => void };

/** The requested layer. It is mounted only while it is open, so that its form begins with the current values. */
export function UserLayers({ layer, user, onClose }: Props) {
  // Empty text has to fall through as well as null, hence || and not ??. An account with no name
  // and no email, but with a phone, is labelled by its phone.
  const label = userName(user) || user.email || user.phone || 'المستخدم';
  // isOpen is constant because closing means unmounting: onClose clears the name in the page, and
  // the whole form goes with it.
  const shared = { userId: user.userId, userLabel: label, isOpen: true, onClose };
  switch (layer) {
    // Missing names become empty text, which is what a text input starts from.
    case 'name':
      return (
        <EditProfileFormLayer
          {...shared}
          initialFirstName={user.firstName ?? ''}
          initialLastName={user.lastName ?? ''}
          initialOnboardingCompleted={user.hasCompletedOnboarding}
        />
      );
    case 'email':
      return <ChangeEmailFormLayer {...shared} initialEmail={user.email ?? ''} />;
    case 'phone':
      return <SetPhoneFormLayer {...shared} initialPhone={user.phone ?? ''} codePhoneEndings={user.codePhoneEndings} />;
    case 'password':
      return <SetPasswordFormLayer {...shared} />;
    case 'assign':
      return <AssignToOrganizationFormLayer {...shared} />;
    case 'ban':
      return <BanUserFormLayer {...shared} />;
    case 'unban':
      return <UnbanUserFormLayer {...shared} />;
  }
}
