/*
 * Builds the menu entry that leads to the invitation page. The menu's parts are passed in by the
 * caller, so the entry takes on the look of whichever menu shows it.
 */
import { router } from 'expo-router';
import MailPlus from 'lucide-react-native/icons/mail-plus';
import { CountPill } from '#/components/CountPill';
import type { menuParts } from '#/components/layers/MenuParts';

export const INVITES_MENU_KEY = 'invites';

export const openInvites = () => router.push('/invite');

type Options = { count: number; hasClinic: boolean };

/** The way to the user's invitations, with the number of clinics that wait for an answer. */
export const renderInvitesMenuItem = (
  { Item, Label, Icon }: Pick<typeof menuParts, 'Item' | 'Label' | 'Icon'>,
  { count, hasClinic }: Options,
) => {
  // Also used as textValue, so the item's text and what is drawn stay the same.
  const label = hasClinic ? 'الانضمام إلى عيادة أخرى' : 'الانضمام إلى عيادة';
  return (
    <Item key={INVITES_MENU_KEY} testID="invites-menu-item" textValue={label}>
      <Icon as={MailPlus} />
      <Label>{label}</Label>
      <CountPill count={count} testID="invites-menu-count" />
    </Item>
  );
};
