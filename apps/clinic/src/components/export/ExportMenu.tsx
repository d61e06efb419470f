import FileSpreadsheet from 'lucide-react-native/icons/file-spreadsheet';
import FileText from 'lucide-react-native/icons/file-text';
import Printer from 'lucide-react-native/icons/printer';
import Share from 'lucide-react-native/icons/share';
import Sheet from 'lucide-react-native/icons/sheet';
import { View } from 'react-native';
import { EXPORT_FORMATS, type ExportFormat } from '#/library/export/exportDocument';
import { Button, ButtonIcon, ButtonText } from '../Button';
import type { IconComponent } from '../Icon';
import type { menuParts } from '../layers/MenuParts';
import { ResponsiveLayer } from '../layers/ResponsiveLayer';
import { ResponsiveMenu } from '../layers/ResponsiveMenu';
import { ProgressBar } from '../ProgressBar';
import { useIsAtLeast } from '../viewport';
import { type RunExport, useExport } from './useExport';

const entries: Record<ExportFormat, { icon: IconComponent; label: string }> = {
  print: { icon: Printer, label: 'طباعة' },
  pdf: { icon: FileText, label: 'PDF' },
  xlsx: { icon: FileSpreadsheet, label: 'Excel' },
  csv: { icon: Sheet, label: 'CSV' },
};

export type ExportLook = {
  /** The button is among the options of a page, not in a toolbar. */
  isOption?: boolean;
};

type Props = ExportLook & {
  /** What is exported, for the title of the progress. */
  title: string;
  run: RunExport;
  isEmpty?: boolean;
};

/** Offers a list as a file or on paper, and shows how far a long one has got. */
export function ExportMenu({ title, run, isEmpty = false, isOption = false }: Props) {
  const { progress, start, cancel } = useExport(run);
  const isWide = useIsAtLeast('xl');
  return (
    <>
      <ResponsiveMenu
        label="تصدير"
        placement="bottom left"
        onAction={(key) => void start(key as ExportFormat)}
        trigger={(props) => (
          <Button
            {...props}
            action="secondary"
            variant={isWide && !isOption ? 'outline' : 'link'}
            size={isOption ? 'md' : 'sm'}
            isDisabled={isEmpty}
            className={isOption ? 'px-0' : isWide ? undefined : 'size-11'}
            testID="export-button"
          >
            <ButtonIcon as={Share} />
            <ButtonText className={isOption || isWide ? undefined : 'sr-only'}>تصدير</ButtonText>
          </Button>
        )}
      >
        {drawExportItems}
      </ResponsiveMenu>
      <ExportProgress title={title} progress={progress} cancel={cancel} />
    </>
  );
}

/** The entries of a menu that exports, keyed by their format. */
export const drawExportItems = ({ Item, Icon, Label }: typeof menuParts) =>
  EXPORT_FORMATS.map((format) => (
    <Item key={format} textValue={entries[format].label} testID={`export-${format}`}>
      <Icon as={entries[format].icon} />
      <Label>{entries[format].label}</Label>
    </Item>
  ));

type ProgressProps = { title: string } & Pick<ReturnType<typeof useExport>, 'progress' | 'cancel'>;

/** How far a long export has got, and the way out of it. */
export const ExportProgress = ({ title, progress, cancel }: ProgressProps) => (
  <ResponsiveLayer
    title={`تصدير ${title}`}
    size="xs"
    isOpen={progress !== undefined}
    onClose={cancel}
    testID="export-progress"
    footer={
      <Button variant="outline" onPress={cancel} testID="cancel-export">
        <ButtonText>إلغاء التصدير</ButtonText>
      </Button>
    }
  >
    <View className="py-3">
      <ProgressBar value={progress ?? null} label={`تصدير ${title}`} />
    </View>
  </ResponsiveLayer>
);
