/*
 * Draws a button whose menu offers an organization's templates of one type, and turns the pressed
 * entry into a stored form. A live query supplies the templates; the chosen version goes to
 * submitNewFilledForm, and the id that comes back is put in the address as the shown form. A flag
 * that a press sets and the opening of the menu clears keeps one opening from creating two forms.
 */
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import ClipboardPen from 'lucide-react-native/icons/clipboard-pen';
import { useRef } from 'react';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { showToast } from '#/components/toast';
import { useLiveQuery, useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { useIsOrgLocked } from '#/library/user/orgLock';
import { useIsPatientArchived } from '#/records/patients/archive/ArchivedPatientScope';
import { createBuildTemplatesQuery } from '../templates/createBuildTemplatesQuery';
import type { TemplateType } from '../templates/EditableItem';
import { NAMELESS_FORM } from './namelessForm';
import { submitNewFilledForm } from './submitNewFilledForm';
import { useShownFormId } from './useShownFormId';

const FILL = 'تعبئة نموذج';

type Props = {
  patientId: string;
  organizationId: string;
  /** The treatment that the form is about. */
  treatmentId?: string;
  templateType?: TemplateType;
  className?: string;
};

/** Creates a form from one of the clinic's templates, and opens it. */
export function FillNewFormAction({ templateType = 'patient', className, ...place }: Props) {
  const { db } = useSystem();
  const [, show] = useShownFormId();
  const isArchived = useIsPatientArchived();
  const isLocked = useIsOrgLocked();
  const { data: templates = [] } = useLiveQuery(
    createBuildTemplatesQuery(place.organizationId),
    'patient:form-templates',
  );
  // A template without a version has nothing that a form could refer to, so it is left out, as is
  // one of another type: with the default 'patient', a 'treatment' template is not offered.
  const offered = templates.flatMap(({ type, version_id, name }) =>
    type === templateType && version_id ? { versionId: version_id, name } : [],
  );
  /** Whether an entry was pressed. It could be pressed again while the menu is closing. */
  const isChosen = useRef(false);
  // Stands below all hooks, because React needs the same hooks in the same order at each render.
  // `offered` is also empty while the templates are still loading.
  if (isArchived || isLocked || offered.length === 0) return null;

  const begin = async (versionId: string) => {
    if (isChosen.current) return;
    // Set before the await, and in a ref rather than in state, so that a second press in the same
    // moment already sees it.
    isChosen.current = true;
    try {
      show(await submitNewFilledForm(db, { ...place, versionId }));
    } catch (error) {
      // The flag stays set after a failure: another attempt takes opening the menu again, which
      // clears it.
      showToast({ id: 'form-not-begun', text: explainFailure(error, 'لم يُنشأ النموذج'), tone: 'error' });
    }
  };
  return (
    <ResponsiveMenu
      label={FILL}
      placement="bottom"
      onOpen={() => {
        isChosen.current = false;
      }}
      onAction={begin}
      trigger={(trigger) => (
        <ProtectedButton
          ability={{ on: 'patients', action: 'edit' }}
          variant="outline"
          size="sm"
          className={className}
          testID="fill-new-form"
          {...trigger}
        >
          <ButtonIcon as={ClipboardPen} />
          <ButtonText>{FILL}</ButtonText>
        </ProtectedButton>
      )}
    >
      {({ Item, Icon, Label }) =>
        offered.map(({ versionId, name }) => (
          <Item key={versionId}>
            <Icon as={ClipboardList} />
            <Label>{name || NAMELESS_FORM}</Label>
          </Item>
        ))
      }
    </ResponsiveMenu>
  );
}
