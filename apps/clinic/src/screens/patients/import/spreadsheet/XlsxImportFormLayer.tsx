/*
 * Lets the user choose an Excel file and hands its contacts on, or saves an empty template for
 * filling in. Both buttons go through `run`, which clears the last error and marks the action as
 * running until its work is done. An import goes from `pickFile` through `readXlsxBatch` to
 * `onContactsParsed`. The two actions catch their own failures, log them and leave a message in
 * `error`, which shows above the buttons while the form stays ready for another attempt.
 */
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import Download from 'lucide-react-native/icons/download';
import FileSpreadsheet from 'lucide-react-native/icons/file-spreadsheet';
import { useState } from 'react';
import { View } from 'react-native';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { NonIdealState, stateIcon, waitingIcon } from '#/components/NonIdealState';
import { NoticeBox } from '#/components/NoticeBox';
import { showToast } from '#/components/toast';
import { pickFile } from '#/device/pickFile';
import { saveFile } from '#/device/saveFile';
import { userMessageOf } from '#/library/explainFailure';
import { XLSX_MIME_TYPE } from '#/library/export/XLSX_MIME_TYPE';
import { useOrganizationCountry } from '#/library/locale/useOrganizationCountry';
import { createLogger } from '#/library/logging/createLogger';
import type { ContactBatch } from '../ImportedContact';
import { buildXlsxTemplate } from './buildXlsxTemplate';
import { readXlsxBatch } from './readXlsxBatch';

const XLSX_TEMPLATE_FILENAME = 'نموذج-استيراد-المرضى.xlsx';

const logger = createLogger('XlsxImportFormLayer');

/** Warns at once that other sheets were left out, since the list may continue there. */
const onOthersLeftOut = (name: string) =>
  showToast({
    id: 'sheets-left-out',
    text: `قرأنا الورقة «${name}» وحدها. لاستيراد ورقة أخرى، يجب حفظها في ملف مستقل.`,
    tone: 'warning',
    place: 'top',
    durationMs: 15_000,
  });

type Props = {
  isOpen: boolean;
  onClose: () => void;
  /**
   * May return a promise: the import counts as running until it settles, and a rejection is shown
   * like a file that can't be read.
   */
  onContactsParsed: (batch: ContactBatch) => void | Promise<void>;
};

/** Reads a clinic's patients from an Excel file that the user chooses, and offers an empty template to fill in. */
export function XlsxImportFormLayer({ isOpen, onClose, onContactsParsed }: Props) {
  // Goes to the reader for phone numbers that have no calling code.
  const defaultCountry = useOrganizationCountry();
  // One state for both actions: while either runs, both buttons are disabled, but only the pressed
  // one shows that it is loading.
  const [running, setRunning] = useState<'import' | 'template' | null>(null);
  const [error, setError] = useState<string | null>(null);

  const importFile = async () => {
    try {
      const file = await pickFile([XLSX_MIME_TYPE, 'application/vnd.ms-excel', '.xlsx', '.xls']);
      // Without a file nothing was chosen, which is no error: the form just becomes ready again.
      if (file) await onContactsParsed(await readXlsxBatch(file.bytes, { defaultCountry, onOthersLeftOut }));
    } catch (cause) {
      logger.error('Failed to pick or parse xlsx file', cause);
      // Some failures have a message of their own for the user; the general one is for those where
      // `userMessageOf` gives none.
      setError(userMessageOf(cause) ?? 'حدث خطأ أثناء قراءة الملف. تأكّد أنّه ملف Excel صالح.');
    }
  };

  const saveTemplate = async () => {
    try {
      await saveFile(await buildXlsxTemplate(), XLSX_TEMPLATE_FILENAME, XLSX_MIME_TYPE);
    } catch (cause) {
      logger.error('Failed to generate xlsx template', cause);
      setError('تعذّر إنشاء ملف القالب. حاول مرّة أخرى.');
    }
  };

  // Makes a press handler from an action. `work` must handle its own failures: if it rejected,
  // `running` would never go back to null and both buttons would stay disabled.
  const run = (action: 'import' | 'template', work: () => Promise<void>) => async () => {
    setError(null);
    setRunning(action);
    await work();
    setRunning(null);
  };

  return (
    <FormLayer
      title="استيراد من ملف Excel"
      isOpen={isOpen}
      onClose={onClose}
      useScrollView={false}
      nativeMinHeightShare={0.6}
      wrapperProps={{ onSubmit: () => {} }}
      testID="xlsx-import"
    >
      <View className="min-h-[380px] gap-4 p-4">
        {error && (
          <NoticeBox role="alert" tone="error" icon={CircleAlert}>
            {error}
          </NoticeBox>
        )}
        <NonIdealState
          className="flex-1"
          icon={running ? waitingIcon : stateIcon(FileSpreadsheet)}
          title="استورد المرضى من ملف Excel"
          subtitle="اختر ملف XLSX يتبع قالب التصدير. يكفي وجود عمود الاسم لكل صف؛ بقيّة الأعمدة اختيارية."
          action={{
            label: 'اختيار ملف من الجهاز',
            onPress: run('import', importFile),
            isLoading: running === 'import',
            isDisabled: running !== null,
          }}
          secondaryAction={{
            label: 'تحميل قالب الاستيراد',
            icon: Download,
            onPress: run('template', saveTemplate),
            isLoading: running === 'template',
            isDisabled: running !== null,
          }}
        />
      </View>
    </FormLayer>
  );
}
