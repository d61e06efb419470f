import { useEffect, useMemo, useRef, useState } from 'react';
import { showAlert } from '#/device/alert';
import { useLocale } from '#/library/locale/LocaleProvider';
import { examinePictures } from './examinePictures';
import type { UploadedFile, UploadRejection } from './UploadedFile';
import { rejectionLabel, validateUploadedFiles } from './validateUploadedFiles';

type Options = {
  /** Adds the files, and resolves to those that could not be stored. */
  upload: (files: readonly UploadedFile[]) => Promise<readonly UploadRejection[]>;
  /** Null where the device doesn't tell. */
  getFreeBytes: () => Promise<number | null>;
};

type Sheet = {
  isOpen: boolean;
  rejected: readonly UploadRejection[];
  acceptedCount: number;
  /** Others of the same choice have been added already. */
  isAfterwards: boolean;
};
const CLOSED: Sheet = { isOpen: false, rejected: [], acceptedCount: 0, isAfterwards: false };

export const SKIPPED_TITLE = 'ملفات لن تُضاف';

/** Adds the offered files that are acceptable, and tells of the others in a sheet, the `SkippedFilesLayer`. */
export const useFileIngestion = (upload: Options['upload'], { getFreeBytes }: Pick<Options, 'getFreeBytes'>) => {
  const { numberFormatter } = useLocale();
  const [sheet, setSheet] = useState(CLOSED);
  const latest = useRef({ upload, getFreeBytes, numberFormatter, isGone: false });
  Object.assign(latest.current, { upload, getFreeBytes, numberFormatter });
  /** Acceptable files that wait until the user has confirmed that the others are left out. */
  const held = useRef<UploadedFile[]>([]);

  const actions = useMemo(() => {
    /** Adds to the sheet, which may be open already for files that were offered before. */
    const skip = (
      rejected: readonly UploadRejection[],
      { accepted = [], isAfterwards = false }: { accepted?: readonly UploadedFile[]; isAfterwards?: boolean } = {},
    ) => {
      if (rejected.length === 0) return;
      held.current.push(...accepted);
      setSheet((before) => ({
        isOpen: true,
        rejected: [...(before.isOpen ? before.rejected : []), ...rejected],
        acceptedCount: held.current.length,
        isAfterwards,
      }));
    };

    /** For a screen that was left, which has no sheet any more. */
    const tellByAlert = (rejected: readonly UploadRejection[]) => {
      if (rejected.length === 0) return;
      const { format } = latest.current.numberFormatter;
      showAlert(
        SKIPPED_TITLE,
        rejected.map(({ name, reason }) => `${name}: ${rejectionLabel(reason, format)}`).join('\n'),
      );
    };

    const add = async (files: readonly UploadedFile[]) => {
      if (files.length === 0) return;
      const rejected = await latest.current.upload(files);
      if (latest.current.isGone) tellByAlert(rejected);
      else skip(rejected, { isAfterwards: rejected.length < files.length });
    };

    const judge = async (offered: readonly UploadedFile[]) => {
      const freeBytes = await latest.current.getFreeBytes().catch(() => null);
      const { genuine, rejected: noPictures } = await examinePictures(offered);
      const { accepted, rejected } = validateUploadedFiles(genuine, { freeBytes });
      const kept = new Set(accepted.map(({ uri }) => uri));
      for (const { uri, letGo } of offered) if (!kept.has(uri)) letGo();
      return { accepted, rejected: [...noPictures, ...rejected] };
    };

    const close = () => {
      // The sheet keeps its content while it closes.
      setSheet((before) => ({ ...before, isOpen: false }));
      return held.current.splice(0);
    };

    return {
      /** Returns at once: the work goes on by itself, also when the screen is left. */
      ingest: (offered: readonly UploadedFile[]) => {
        if (offered.length === 0) return;
        void judge(offered).then(({ accepted, rejected }) => {
          if (rejected.length > 0 && !latest.current.isGone) return skip(rejected, { accepted });
          tellByAlert(rejected);
          return add(accepted);
        });
      },
      reportSkipped: (rejected: readonly UploadRejection[]) => skip(rejected),
      onConfirm: () => void add(close()),
      onCancel: () => {
        for (const { letGo } of close()) letGo();
      },
    };
  }, []);

  useEffect(() => {
    const state = latest.current;
    state.isGone = false;
    return () => {
      state.isGone = true;
      for (const { letGo } of held.current.splice(0)) letGo();
    };
  }, []);

  const { ingest, reportSkipped, onConfirm, onCancel } = actions;
  return { ingest, reportSkipped, skipped: { ...sheet, onConfirm, onCancel } };
};
