/*
 * One service in the list of a lab, with its name, description, price and actions. An active
 * service can be edited or archived, while an archived one is dimmed and offers only its
 * restoration. The row changes nothing itself: both actions go to callbacks of the page that holds
 * the list.
 */
import Pencil from 'lucide-react-native/icons/pencil';
import { View } from 'react-native';
import { ArchivableName } from '#/components/ArchivedBadge';
import { IconButton } from '#/components/IconButton';
import { ArchiveIcon, ArchiveRestoreIcon } from '#/components/icons';
import { ActionsMenu } from '#/components/layers/ActionsMenu';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { EDIT_LABS } from '#/records/labs/lab/useLabActions';
import { CataloguePrice } from '../CataloguePrice';
import type { LabServiceItemRow } from './labServiceRows';

type Props = {
  service: LabServiceItemRow;
  /** Highlights the service that was saved last. */
  isMarked: boolean;
  /**
   * Decides only whether the archive menu is rendered. The pencil checks the same ability by
   * itself through `ProtectedButton`.
   */
  canEdit: boolean;
  onEdit: (service: LabServiceItemRow) => void;
  /**
   * The second argument is the state wanted after the call, not the present one.
   */
  onArchive: (labServiceId: string, isArchived: boolean) => void;
};

export function LabServiceItem({ service, isMarked, canEdit, onEdit, onArchive }: Props) {
  // Name and description may be missing: a null name is passed to the list item as undefined, and
  // the visible title falls back to a fixed text, also for an empty name.
  const { lab_service_id: id, name, description, default_amount, default_currency, unit, variant } = service;
  // The stored value is a time or null; its presence alone hides the pencil, dims the price and
  // turns the menu entry from archiving to restoring.
  const isArchived = Boolean(service.archived_at);
  return (
    <ListDetailItem
      testID={`lab-service-${id}`}
      variant={variant}
      isActive={isMarked}
      name={name ?? undefined}
      wrapMainWithText={false}
      main={<ArchivableName text={name || 'خدمة مخبرية بدون اسم'} isArchived={isArchived} isFeminine />}
      fullWidthSub={description}
      side={
        <CataloguePrice
          kind="lab_service"
          amount={default_amount}
          currency={default_currency}
          unit={unit}
          isDimmed={isArchived}
          unitTestID={`lab-service-price-unit-${id}`}
        />
      }
      actions={
        <>
          {!isArchived && (
            <View className="rtl:-scale-x-100">
              <ProtectedButton
                as={IconButton}
                ability={EDIT_LABS}
                icon={Pencil}
                look="row"
                label="تعديل"
                onPress={() => onEdit(service)}
                testID={`edit-lab-service-${id}`}
              />
            </View>
          )}
          {canEdit && (
            <ActionsMenu
              place="row"
              actions={[
                {
                  id: 'toggle-archive',
                  label: isArchived ? 'إلغاء أرشفة الخدمة المخبرية' : 'أرشفة الخدمة المخبرية',
                  icon: isArchived ? ArchiveRestoreIcon : ArchiveIcon,
                  isDestructive: !isArchived,
                  // Passes the opposite of the present state: an active service calls
                  // `onArchive(id, true)`, an archived one `onArchive(id, false)`. Only archiving
                  // is styled as destructive.
                  onPress: () => onArchive(id, !isArchived),
                },
              ]}
              testID={`lab-service-menu-${id}`}
            />
          )}
        </>
      }
    />
  );
}
