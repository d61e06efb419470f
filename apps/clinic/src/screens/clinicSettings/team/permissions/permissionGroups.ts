/*
 * Describes how permissions are arranged on screen: which groups there are, which cards stand in
 * them, and which resources each card shows, with titles, icons and help texts. The list is plain
 * data that the components walk through. The functions below it answer questions about a card:
 * which permissions it holds, whether its values have changed, and how tall it is. They share one
 * function that lists a card's resources, except for mirror cards, which name single permissions
 * and are handled separately.
 */
import { type Permission, type PermissionKey, permissionKey, type Resource } from '@quorvelane/domain/permissions';
import type { PermissionGroupKey } from '@quorvelane/domain/permissions/grantSummaries';
import { ACTION_LABEL_AR, RESOURCE_LABEL_AR } from '@quorvelane/domain/permissions/permissionTexts';
import type { PermissionFormValues, PolicyDescriptor } from '@quorvelane/domain/teamPolicies';
import Armchair from 'lucide-react-native/icons/armchair';
import ArrowLeftRight from 'lucide-react-native/icons/arrow-left-right';
import BriefcaseMedical from 'lucide-react-native/icons/briefcase-medical';
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import ChartNoAxesColumn from 'lucide-react-native/icons/chart-no-axes-column';
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import Coins from 'lucide-react-native/icons/coins';
import ContactRound from 'lucide-react-native/icons/contact-round';
import DatabaseBackup from 'lucide-react-native/icons/database-backup';
import FileText from 'lucide-react-native/icons/file-text';
import FlaskConical from 'lucide-react-native/icons/flask-conical';
import History from 'lucide-react-native/icons/history';
import Hospital from 'lucide-react-native/icons/hospital';
import ListTodo from 'lucide-react-native/icons/list-todo';
import ReceiptText from 'lucide-react-native/icons/receipt-text';
import Settings from 'lucide-react-native/icons/settings';
import ShieldCheck from 'lucide-react-native/icons/shield-check';
import Tag from 'lucide-react-native/icons/tag';
import User from 'lucide-react-native/icons/user';
import Users from 'lucide-react-native/icons/users';
import Wallet from 'lucide-react-native/icons/wallet';
import WalletCards from 'lucide-react-native/icons/wallet-cards';
import type { IconComponent } from '#/components/Icon';

type Face = {
  title: string;
  icon: IconComponent;
  /** Mirrors an icon that has a direction. */
  rtl?: boolean;
};

/** Features that only some clinics have, and whose permissions are hidden in others. */
export type PermissionGates = { custom_wallets: boolean };

/**
 * If a gate is named, the subgroup is shown only in clinics where that feature is on.
 */
export type SubgroupDefinition = Face & { resource: Resource; gate?: keyof PermissionGates };

/**
 * The label can depend on the member, as "colleagues" makes sense only if the member is a doctor
 * too.
 */
type MirrorSlot = {
  resource: Resource;
  action: string;
  label: string | ((target: { targetIsDoctor: boolean }) => string);
};

/**
 * The kind decides the layout in SectionCard and the list of resources here. A new kind needs a
 * branch in both: SectionCard treats whatever it doesn't name as own_and_others, and resourcesOf
 * would return an empty list.
 */
export type PermissionCardDefinition = Face &
  (
    | { kind: 'single'; resource: Resource }
    | { kind: 'composite'; main: Resource; subgroups: readonly SubgroupDefinition[] }
    /** Shows permissions of other cards a second time, where somebody may look for them. */
    | { kind: 'mirror'; slots: readonly MirrorSlot[] }
    | { kind: 'own_and_others'; own: Resource; nonOwn: Resource; extras?: readonly SubgroupDefinition[] }
  );

export type PermissionGroupDefinition = Face & {
  key: PermissionGroupKey;
  cards: readonly PermissionCardDefinition[];
};

/**
 * For subgroups named like their resource; one without a label shows its key.
 */
const subgroup = (resource: Resource, icon: IconComponent, gate?: keyof PermissionGates): SubgroupDefinition => ({
  resource,
  title: RESOURCE_LABEL_AR[resource] ?? resource,
  icon,
  gate,
});

/**
 * The order here is the order on screen. A resource normally belongs to one card; showing some of
 * its permissions elsewhere is what mirror cards are for.
 */
export const PERMISSION_GROUPS: readonly PermissionGroupDefinition[] = [
  {
    key: 'patients',
    title: 'المرضى',
    icon: Users,
    cards: [
      {
        kind: 'composite',
        title: 'المرضى',
        icon: ContactRound,
        main: 'patients',
        subgroups: [subgroup('patient_labels', Tag), subgroup('patient_intake_forms', FileText)],
      },
      {
        kind: 'own_and_others',
        title: 'المواعيد',
        icon: CalendarDays,
        own: 'own_appointments',
        nonOwn: 'non_own_appointments',
      },
      {
        kind: 'own_and_others',
        title: 'المعالجات',
        icon: ClipboardList,
        own: 'own_treatments',
        nonOwn: 'non_own_treatments',
        extras: [subgroup('treatment_forms', FileText)],
      },
      {
        kind: 'composite',
        title: 'الخدمات',
        icon: BriefcaseMedical,
        main: 'treatment_types',
        subgroups: [subgroup('treatment_labels', Tag)],
      },
    ],
  },
  {
    key: 'financials',
    title: 'المالية',
    icon: Wallet,
    cards: [
      {
        kind: 'own_and_others',
        title: 'المعاملات المالية',
        icon: Coins,
        own: 'own_transactions',
        nonOwn: 'non_own_transactions',
      },
      {
        kind: 'own_and_others',
        title: 'النفقات العامة',
        icon: ReceiptText,
        own: 'own_org_expenses',
        nonOwn: 'non_own_org_expenses',
        extras: [subgroup('expense_categories', Tag)],
      },
      {
        kind: 'composite',
        title: 'المحافظ',
        icon: WalletCards,
        main: 'wallet_balancing',
        subgroups: [subgroup('wallet_transfers', ArrowLeftRight), subgroup('wallets', Wallet, 'custom_wallets')],
      },
      {
        kind: 'mirror',
        title: 'مبالغ المعالجات',
        icon: ClipboardList,
        slots: [
          { resource: 'own_treatments', action: 'edit_financials', label: 'تعديل مبالغ معالجاته' },
          {
            resource: 'non_own_treatments',
            action: 'read_extra',
            // A doctor has treatments of their own, so the others are those of colleagues. For
            // other members the label speaks of treatments in general.
            label: ({ targetIsDoctor }) =>
              targetIsDoctor ? 'الاطّلاع على مبالغ معالجات الزملاء' : 'الاطّلاع على مبالغ المعالجات',
          },
          {
            resource: 'non_own_treatments',
            action: 'edit_financials',
            label: ({ targetIsDoctor }) => (targetIsDoctor ? 'تعديل مبالغ معالجات الزملاء' : 'تعديل مبالغ المعالجات'),
          },
        ],
      },
      { kind: 'single', title: 'الإحصائيات', icon: ChartNoAxesColumn, resource: 'insights' },
    ],
  },
  {
    key: 'clinic',
    title: 'العيادة',
    icon: Hospital,
    cards: [
      {
        kind: 'composite',
        title: 'أعضاء الفريق',
        icon: Users,
        main: 'team_members',
        subgroups: [subgroup('team_member_permissions', ShieldCheck)],
      },
      { kind: 'own_and_others', title: 'المهام', icon: ListTodo, own: 'own_tasks', nonOwn: 'non_own_tasks' },
      { kind: 'single', title: 'الكراسي', icon: Armchair, resource: 'chairs' },
      { kind: 'single', title: 'المخابر', icon: FlaskConical, resource: 'labs' },
      { kind: 'single', title: 'إعدادات العيادة', icon: Settings, resource: 'organization_settings' },
      { kind: 'single', title: 'النسخ الاحتياطية', icon: DatabaseBackup, resource: 'org_backups' },
      { kind: 'single', title: 'سِجلّ التغييرات', icon: History, resource: 'audit_logs' },
    ],
  },
];

export const OWN_ICON = User;
export const OTHERS_ICON = Users;

/** Permissions without a checkbox: they allow nothing alone, and are removed together with the one they need. */
const HIDDEN_SLOTS: readonly string[] = ['non_own_appointments.read_extra'] satisfies PermissionKey[];

/**
 * The list is typed as plain strings, so that includes() accepts any key, while "satisfies" still
 * rejects a misspelt one.
 */
export const isHiddenSlot = (permission: Permission) => HIDDEN_SLOTS.includes(permissionKey(permission));

/**
 * Exceptions to the usual label of an action. The wide type allows a lookup with any key;
 * "satisfies" checks the keys written here.
 */
const slotLabels: Partial<Record<string, string>> = {
  'non_own_appointments.read_basic': ACTION_LABEL_AR.read,
  'team_members.delete': 'التعطيل',
} satisfies { [Key in PermissionKey]?: string };

/**
 * An exception wins over the general label, and the bare action is the last resort.
 * team_members.delete gets the word for deactivating, while deleting elsewhere keeps its usual
 * label.
 */
export const slotLabel = (permission: Permission) =>
  slotLabels[permissionKey(permission)] ?? ACTION_LABEL_AR[permission.action] ?? permission.action;

const QUESTIONS_ONLY = 'يخصّ ذلك أسئلة النماذج. أما إجابات المرضى، فيراها كل من يطّلع على المرضى.';

/**
 * Keys have the form resource.action, the same as in SlotRow, which looks them up. Mirrored rows
 * don't show these texts.
 */
export const SLOT_HELP: Partial<Record<string, string>> = {
  'non_own_treatments.read_extra': 'تشمل التفاصيل سعر المعالجة وما دُفع منه.',
  'patient_intake_forms.read': QUESTIONS_ONLY,
  'treatment_forms.read': QUESTIONS_ONLY,
  'wallets.read_extra': 'تشمل التفاصيل بيانات الحساب المصرفي.',
} satisfies { [Key in PermissionKey]?: string };

/**
 * Gated subgroups are included; the caller has to filter them.
 */
const subgroupsOf = (card: PermissionCardDefinition): readonly SubgroupDefinition[] => {
  if (card.kind === 'composite') return card.subgroups;
  return card.kind === 'own_and_others' ? (card.extras ?? []) : [];
};

/**
 * Lists the resources in the order in which SectionCard shows them, which cardHeight needs to pair
 * the columns. A mirror card gives an empty list, so callers handle that kind first.
 */
const resourcesOf = (card: PermissionCardDefinition, gates?: PermissionGates): Resource[] => {
  // Without gates, each subgroup counts. isSameCard and cardSlotKeys rely on this to cover the
  // whole card, while cardHeight passes the gates, as a hidden subgroup takes no room.
  const further = subgroupsOf(card).filter(({ gate }) => !gates || !gate || gates[gate]);
  const own = card.kind === 'single' ? [card.resource] : card.kind === 'composite' ? [card.main] : [];
  const pair = card.kind === 'own_and_others' ? [card.own, card.nonOwn] : [];
  return [...own, ...pair, ...further.map(({ resource }) => resource)];
};

/** Whether a card has the same values, by identity: forms keep the objects of unchanged resources. */
export const isSameCard = (
  card: PermissionCardDefinition,
  values: PermissionFormValues,
  others: PermissionFormValues,
) => {
  // A mirror card depends on the resources it borrows from, so it must render again when one of
  // them changes on its original card. Duplicates in this list do no harm.
  const resources = card.kind === 'mirror' ? card.slots.map(({ resource }) => resource) : resourcesOf(card);
  // Compares references only. Changing a resource's object in place would go unnoticed, and the
  // card would keep showing the old ticks.
  return resources.every((on) => values[on] === others[on]);
};

/** The keys of all permissions on a card. */
export const cardSlotKeys = (card: PermissionCardDefinition, { slots }: PolicyDescriptor): string[] =>
  card.kind === 'mirror'
    ? card.slots.map(({ resource, action }) => permissionKey({ on: resource, action }))
    : resourcesOf(card).flatMap((on) => Object.keys(slots[on] ?? {}).map((action) => permissionKey({ on, action })));

/** The approximate height of a card in rows. Its resources stand in two columns. */
export const cardHeight = (card: PermissionCardDefinition, { slots }: PolicyDescriptor, gates: PermissionGates) => {
  // One row per mirrored permission, in a single column, and one more for the card.
  if (card.kind === 'mirror') return 1 + card.slots.length;
  // Each resource counts one row more than it has permissions, as a subgroup has a heading.
  // Missing resources count as 1.
  const heights = resourcesOf(card, gates).map((on) => 1 + Object.keys(slots[on] ?? {}).length);
  // Adds the taller of each pair, starting from 1 for the card. Heights of 5, 4 and 3 give 1 +
  // max(5, 4) = 6, then 6 + max(3, 0) = 9: odd positions are skipped, as they were counted with
  // their left neighbour, and a last one without a partner is compared with 0.
  return heights.reduce((sum, height, index) => (index % 2 ? sum : sum + Math.max(height, heights[index + 1] ?? 0)), 1);
};
