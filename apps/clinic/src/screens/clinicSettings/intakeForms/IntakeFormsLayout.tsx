/*
 * Keeps the state that both tabs share (templates, search term, opened form) and hands it to the
 * pages through a context. The path decides the current type, and the type decides which
 * permissions count for adding, editing and archiving. To edit, the stored questions are read
 * first and only then does the layer open; to add, it opens at once with empty values. After a
 * save the layer reports the id, which comes back to the list as the highlighted row.
 */
import { foldText, foldWords, holdsWords } from '@quorvelane/domain/arabic';
import { usePathname } from 'expo-router';
import Plus from 'lucide-react-native/icons/plus';
import { type ReactNode, useState } from 'react';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { LinkTabs } from '#/components/tabs/LinkTabs';
import { tellFailure } from '#/components/tellFailure';
import { useLiveQuery, useSystem } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildTemplatesQuery, type TemplateRow } from '#/records/intakeForms/templates/createBuildTemplatesQuery';
import { deleteTemplate } from '#/records/intakeForms/templates/deleteTemplate';
import type { TemplateType } from '#/records/intakeForms/templates/EditableItem';
import { readTemplateItems } from '#/records/intakeForms/templates/readTemplateItems';
import { UserFacingError } from '#/utils/UserFacingError';
import { useMarkedRow } from '../catalogue/useMarkedRow';
import { TabbedPage } from '../TabbedPage';
import { IntakeFormsContext, SCOPE, TEMPLATE_RESOURCES } from './intakeFormsContext';
import { type OpenedTemplate, TemplateFormLayer } from './TemplateFormLayer';

const ADD = 'إضافة نموذج';
const UNREADABLE = 'لا يمكن قراءة الأسئلة المحفوظة في هذا النموذج، فلم يُفتح ولم يتغيّر فيه شيء.';

/**
 * Each `key` is also a `TemplateType`: it looks up the read permission in `seen` and is compared
 * with the current type to mark the active tab.
 */
const TABS = [
  { key: 'patient', label: 'نماذج استجواب المرضى', href: '/settings/intake-forms/patient' },
  { key: 'treatment', label: 'بطاقات تشخيص المعالجات', href: '/settings/intake-forms/treatment' },
] as const;

/** The templates of the clinic's forms, with a tab for patients and one for treatments. */
export const IntakeFormsLayout = ({ children }: { children: ReactNode }) => (
  <ProtectedScreen ability={{ on: 'forms', action: 'read_any' }}>
    <IntakeFormsLayoutContent>{children}</IntakeFormsLayoutContent>
  </ProtectedScreen>
);

function IntakeFormsLayoutContent({ children }: { children: ReactNode }) {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  // Any path without `treatment` in it counts as the patients' tab.
  const type: TemplateType = usePathname().includes('treatment') ? 'treatment' : 'patient';
  const on = TEMPLATE_RESOURCES[type];
  const { ok: canAdd } = useCan({ on, action: 'add' });
  const { ok: canEdit } = useCan({ on, action: 'edit' });
  const { ok: canDelete } = useCan({ on, action: 'delete' });
  // Both are asked on every render, whatever the tab, because hooks may not be called
  // conditionally. A tab whose entry is false is left out.
  const seen: Record<TemplateType, boolean> = {
    patient: useCan({ on: TEMPLATE_RESOURCES.patient, action: 'read' }).ok,
    treatment: useCan({ on: TEMPLATE_RESOURCES.treatment, action: 'read' }).ok,
  };
  const build = createBuildTemplatesQuery(organizationId);
  // One query serves both tabs, so its key doesn't name a type. Until there is data the list is
  // empty, and `isLoading` and `error` tell that apart from a clinic without templates.
  const { data: templates = [], isLoading, error, refresh } = useLiveQuery(build, 'settings:form-templates');
  const [searchTerm, setSearchTerm] = useState('');
  // Name and search term are folded before they are compared, and a missing name is searched as
  // empty text. Both lists use the same term.
  const filtered = (wanted: TemplateType) =>
    templates.filter((row) => row.type === wanted && holdsWords(foldText(row.name ?? ''), foldWords(searchTerm)));
  // `mark` receives the id after a save, and `savedId` then highlights that row.
  const { savedId, mark } = useMarkedRow();

  // Kept after closing, so that the layer still has its content during its animation.
  const [opened, setOpened] = useState<OpenedTemplate>({ type, name: '', items: [] });
  const [isOpen, setIsOpen] = useState(false);
  const open = (template: OpenedTemplate) => {
    setOpened(template);
    setIsOpen(true);
  };
  // Without an `id`, which is how the layer recognizes a new template.
  const add = () => open({ type, name: '', items: [] });
  // Read once, not by a live query: a colleague's changes must not replace what is being typed.
  const readAndOpen = async ({ id, name }: TemplateRow) => {
    // The form stays closed until this is done. If nothing readable comes back, the error is
    // thrown before `open`, so no empty form can appear in place of the stored questions.
    const stored = await readTemplateItems(db, id);
    if (!stored) throw new UserFacingError(UNREADABLE);
    open({ id, type, name: name ?? '', ...stored });
  };

  // A handler is undefined where the member lacks the permission, and the list leaves out its
  // control accordingly. Without `delete`, for example, `handleRemoveTemplate` is undefined and no
  // row gets an archive button. Editing and archiving are asynchronous, so their promises go
  // through `tellFailure` instead of being dropped.
  return (
    <IntakeFormsContext
      value={{
        filteredPatientTemplates: filtered('patient'),
        filteredTreatmentTemplates: filtered('treatment'),
        list: { isLoading, error, reload: refresh },
        searchTerm,
        setSearchTerm,
        handleAddTemplate: canAdd ? add : undefined,
        handleEditTemplate: canEdit
          ? (template) => void tellFailure(SCOPE, readAndOpen(template), 'تعذّر فتح النموذج')
          : undefined,
        handleRemoveTemplate: canDelete
          ? ({ id }) => void tellFailure(SCOPE, deleteTemplate(db, { id }), 'تعذّرت أرشفة النموذج')
          : undefined,
        addButtonLabel: ADD,
        highlightedTemplateId: savedId,
      }}
    >
      <TabbedPage
        title="النماذج"
        add={{
          label: ADD,
          icon: Plus,
          ability: { on, action: 'add' },
          effect: 'hide',
          floatingEffect: 'hide',
          onPress: add,
          testID: 'add-template',
        }}
        tabs={<LinkTabs tabs={TABS.filter(({ key }) => seen[key])} activeKey={type} />}
      >
        {children}
      </TabbedPage>
      <TemplateFormLayer opened={opened} isOpen={isOpen} onClose={() => setIsOpen(false)} onSaved={mark} />
    </IntakeFormsContext>
  );
}
