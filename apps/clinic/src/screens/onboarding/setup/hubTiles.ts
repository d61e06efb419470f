/*
 * Holds the tiles that the hubs offer as first pages, one list for owners and one for members.
 * Each entry joins an icon and an address with the ability it needs; the labels come from
 * elsewhere, by id.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import type { Href } from 'expo-router';
import BellRing from 'lucide-react-native/icons/bell-ring';
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import ShieldCheck from 'lucide-react-native/icons/shield-check';
import UserPen from 'lucide-react-native/icons/user-pen';
import UserPlus from 'lucide-react-native/icons/user-plus';
import Users from 'lucide-react-native/icons/users';
import type { IconComponent } from '#/components/Icon';
import { ArchiveIcon, MonitorSmartphoneIcon } from '#/components/icons';
import { DentalProthesis } from '#/records/labs/DentalProthesis';
import type { hubTileLabels } from '../onboardingCopy';

export type HubTile = {
  /**
   * Tied to the keys of the label function, so a tile without a label there doesn't compile. It is
   * also the React key and part of the test id, and has to be unique within a list.
   */
  id: keyof ReturnType<typeof hubTileLabels>;
  icon: IconComponent;
  target: Href;
  /** Whether the tile is highlighted as the first thing to do. */
  hero?: boolean;
  /** Absent: for everybody. */
  ability?: Ability;
  /**
   * Primary if absent. A hero tile has its own colours and ignores it.
   */
  tint?: 'primary' | 'success';
};

/**
 * Shared by both lists, so a change here reaches owners and members alike.
 */
const PATIENT: HubTile = {
  id: 'patient',
  icon: UserPlus,
  target: '/patients?new=patient',
  hero: true,
  ability: { on: 'patients', action: 'add' },
};

/**
 * The order is that on the screen, two in a row. Each tile here needs an ability, so none appears
 * before the rights are known.
 */
export const OWNER_TILES: readonly HubTile[] = [
  PATIENT,
  {
    id: 'reminders',
    icon: BellRing,
    target: '/settings/reminders',
    ability: { on: 'organization_settings', action: 'view' },
    tint: 'success',
  },
  { id: 'team', icon: Users, target: '/settings/team', ability: { on: 'team_members', action: 'read' } },
  { id: 'labs', icon: DentalProthesis, target: '/settings/labs', ability: { on: 'labs', action: 'view' } },
  {
    id: 'forms',
    icon: ClipboardList,
    target: '/settings/intake-forms',
    ability: { on: 'forms', action: 'read_any' },
  },
  { id: 'backups', icon: ArchiveIcon, target: '/settings/backups', ability: { on: 'org_backups', action: 'read' } },
];

/**
 * Only the patient tile needs an ability: a member who may not add patients still sees the other
 * three.
 */
export const MEMBER_TILES: readonly HubTile[] = [
  PATIENT,
  { id: 'profile', icon: UserPen, target: '/settings/profile' },
  { id: 'security', icon: ShieldCheck, target: '/settings/security' },
  { id: 'devices', icon: MonitorSmartphoneIcon, target: '/settings/linked-devices' },
];
