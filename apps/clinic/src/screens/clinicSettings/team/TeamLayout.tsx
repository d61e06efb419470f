/*
 * Puts the members and invites pages into a common tabbed frame, with a button that opens the
 * invitation wizard. The path decides which tab is active, and pressing on a tab already calls the
 * reader of its data.
 */
import { usePathname } from 'expo-router';
import UserPlus from 'lucide-react-native/icons/user-plus';
import { type ReactNode, Suspense } from 'react';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { LinkTabs } from '#/components/tabs/LinkTabs';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useTeamReader } from '#/records/team/useTeamReader';
import { TabbedPage } from '../TabbedPage';
import { useInviteReader } from './invites/useInviteReader';

/**
 * Lazy loading expects a default export, so the named one is passed on as such.
 */
const CreateInviteWizard = lazyPart(async () => ({
  default: (await import('./invites/wizard/CreateInviteWizard')).CreateInviteWizard,
}));

/**
 * Each `key` must also be a key of `read` and a possible value of `shown`, which `as const` lets
 * the compiler check.
 */
const TABS = [
  { key: 'members', label: 'الأعضاء', href: '/settings/team/members' },
  { key: 'invites', label: 'الدعوات', href: '/settings/team/invites' },
] as const;

const ADD = {
  label: 'إضافة مستخدم',
  icon: UserPlus,
  ability: { on: 'team_members', action: 'add' },
  floatingEffect: 'deny',
  testID: 'add-member',
} as const;

/** The frame around the clinic's members and those who are invited: each has a tab, and both the way to invite more. */
export function TeamLayout({ children }: { children: ReactNode }) {
  const { organizationId } = useNullableOrganization();
  const wizard = useLazyLayer();
  const read = { members: useTeamReader(), invites: useInviteReader(organizationId) };
  // Matches deeper paths too: `/settings/team/invites/abc` keeps the invites tab active, and a
  // path without 'invites' falls back to members.
  const shown = usePathname().includes('invites') ? 'invites' : 'members';
  // Has to stay below the hooks, which must run in the same order at each render, with or without
  // an organization.
  if (!organizationId) return null;
  return (
    <>
      <TabbedPage
        title="الفريق الطبي"
        add={{ ...ADD, onPress: wizard.open }}
        tabs={
          <LinkTabs
            tabs={TABS.map((tab) => ({ ...tab, onPressIn: read[tab.key] }))}
            activeKey={shown}
            testIdPrefix="team-tab-"
          />
        }
      >
        {children}
      </TabbedPage>
      {wizard.isWanted && (
        <Suspense fallback={null}>
          <CreateInviteWizard isOpen={wizard.isOpen} onOpen={wizard.open} onClose={wizard.close} />
        </Suspense>
      )}
    </>
  );
}
