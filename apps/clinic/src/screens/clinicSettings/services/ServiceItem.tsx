/*
 * Draws one service as a row with its name, description, price and the actions that the member's
 * rights permit. Two facts about the service decide on the controls: an archived one loses its
 * edit and steps buttons, and one without a `customization_id` may need the right to add instead
 * of the right to edit. The row changes nothing itself; each action goes up through a callback.
 */
import Archive from 'lucide-react-native/icons/archive';
import ArchiveRestore from 'lucide-react-native/icons/archive-restore';
import ListOrdered from 'lucide-react-native/icons/list-ordered';
import Pencil from 'lucide-react-native/icons/pencil';
import { memo } from 'react';
import { View } from 'react-native';
import { ArchivableName } from '#/components/ArchivedBadge';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { SearchHighlightedText } from '#/components/HighlightedText';
import { IconButton } from '#/components/IconButton';
import { ActionsMenu } from '#/components/layers/ActionsMenu';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { useIsMobile } from '#/components/viewport';
import { fromDbBool } from '#/library/data/dbHelpers';
import { CataloguePrice } from '../CataloguePrice';
import type { PermissionDenialCopy } from './overridePermissionCopy';
import { PermissionCopyOverride } from './PermissionCopyOverride';
import type { ServiceItemRow } from './serviceRows';

/**
 * Stands in for a name that is null or empty.
 */
export const UNNAMED = 'خدمة بدون اسم';

/**
 * Used only when a button asks for the right to add, which is when the member may edit but the
 * service has no customization yet. The usual text about a missing right would puzzle someone who
 * can edit the other services.
 */
const NOT_SETTLED_YET: PermissionDenialCopy = {
  title: 'لم تخصّص العيادة هذه الخدمة بعد',
  body: 'هذه خدمة مشتركة بين العيادات، وتحديد سعرها أو تفاصيلها للمرّة الأولى يتطلّب صلاحية إضافة الخدمات. يمكن طلب هذه الصلاحية من مالك العيادة.',
  tooltip: 'لم تخصّص العيادة هذه الخدمة بعد، ويتطلّب ذلك صلاحية إضافة الخدمات',
};

/**
 * Kept apart because customising a service for the first time takes `canAdd`, in addition to the
 * `canEdit` that suffices for later changes.
 */
export type ServiceRights = { canAdd: boolean; canEdit: boolean };

type Props = {
  service: ServiceItemRow;
  searchTerm: string;
  rights: ServiceRights;
  /** Highlights the service that was saved last, as orientation for people who go down the list changing prices. */
  isMarked: boolean;
  isToggling: boolean;
  onEdit: (service: ServiceItemRow) => void;
  /** Absent while the feature of treatment steps is off. */
  onManageSteps?: (service: ServiceItemRow) => void;
  /**
   * `wasArchived` is the state before the press: true asks to restore the service, false to
   * archive it.
   */
  onToggleArchived: (serviceId: string, wasArchived: boolean) => void;
};

export const ServiceItem = memo(
  ({ service, searchTerm, rights, isMarked, isToggling, onEdit, onManageSteps, onToggleArchived }: Props) => {
    const { treatment_type_id: id, display_name, description, amount, currency, unit, variant } = service;
    const isMobile = useIsMobile();
    const isArchived = fromDbBool(service.archived);
    // A `customization_id` means that the service has been customised before, so a further change
    // is an edit.
    const isSettled = Boolean(service.customization_id);
    // A customised service always asks for `edit`. One that isn't asks for `add` if the member has
    // `canEdit`, and for `edit` if not. So a member with neither right gets the usual explanation,
    // not the one about a service that isn't customised yet.
    const ability = { on: 'treatment_types', action: isSettled || !rights.canEdit ? 'edit' : 'add' };

    // False for an archived service, which therefore has to be restored before it can be edited
    // here. Kept in a constant because the same buttons are rendered below either with or without
    // the special permission texts. On mobile the steps button shrinks to its icon, and
    // `aria-label` still names it.
    const buttons = !isArchived && (
      <>
        <View className="rtl:-scale-x-100">
          <ProtectedButton
            as={IconButton}
            ability={ability}
            icon={Pencil}
            look="row"
            label="تعديل"
            onPress={() => onEdit(service)}
            testID={`edit-service-${id}`}
          />
        </View>
        {onManageSteps && (
          <ProtectedButton
            ability={ability}
            size="xs"
            variant="outline"
            action="secondary"
            aria-label="الخطوات"
            className={isMobile ? 'size-8 rounded-full border-outline-200 px-0' : 'w-24'}
            onPress={() => onManageSteps(service)}
            testID={`service-steps-${id}`}
          >
            <ButtonIcon as={ListOrdered} />
            {!isMobile && <ButtonText>الخطوات</ButtonText>}
          </ProtectedButton>
        )}
      </>
    );
    // The placeholders have the widths of the two buttons on larger screens, `w-8` and `w-24`, and
    // the second is needed only where steps can be managed. The menu follows the same rule as
    // `ability`: it requires `canEdit`, and also `canAdd` as long as the service isn't customised.
    // It remains on archived rows, since it is the way to restore them.
    return (
      <ListDetailItem
        testID={`service-${id}`}
        variant={variant}
        isActive={isMarked}
        name={display_name || UNNAMED}
        wrapMainWithText={false}
        main={
          <ArchivableName
            mode="bold"
            highlightedSubstringsColorClassName="text-primary-700"
            text={display_name || UNNAMED}
            searchTerm={searchTerm}
            isArchived={isArchived}
            isFeminine
          />
        }
        sub={
          description && (
            <SearchHighlightedText text={description} searchTerm={searchTerm} className="text-typography-500 text-xs" />
          )
        }
        side={<CataloguePrice kind="service" amount={amount} currency={currency} unit={unit} isDimmed={isArchived} />}
        actions={
          <>
            {ability.action === 'add' && buttons ? (
              <PermissionCopyOverride copy={NOT_SETTLED_YET}>{buttons}</PermissionCopyOverride>
            ) : (
              buttons
            )}
            {/* Placeholders for the missing buttons keep the prices of all rows in one column. */}
            {isArchived && !isMobile && rights.canEdit && <View className="w-8" />}
            {isArchived && !isMobile && rights.canEdit && onManageSteps && <View className="w-24" />}
            {rights.canEdit && (rights.canAdd || isSettled) && (
              <ActionsMenu
                place="row"
                isBusy={isToggling}
                actions={[
                  isArchived
                    ? {
                        id: 'restore',
                        label: 'إلغاء أرشفة الخدمة',
                        icon: ArchiveRestore,
                        onPress: () => onToggleArchived(id, true),
                      }
                    : {
                        id: 'archive',
                        label: 'أرشفة الخدمة',
                        icon: Archive,
                        isDestructive: true,
                        onPress: () => onToggleArchived(id, false),
                      },
                ]}
                testID={`service-menu-${id}`}
              />
            )}
          </>
        }
      />
    );
  },
);
