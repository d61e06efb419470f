/*
 * Shows thumbnails for a range of file types, badges and progress bars for transfers, and a name
 * that can be edited in place. The first two groups are drawn from constant tables and never
 * change. Only the rename samples hold state, each its own, so a new name in the grid variant
 * leaves the list variant as it was.
 */
import ArrowUp from 'lucide-react-native/icons/arrow-up';
import Check from 'lucide-react-native/icons/check';
import Clock from 'lucide-react-native/icons/clock';
import Pause from 'lucide-react-native/icons/pause';
import RotateCw from 'lucide-react-native/icons/rotate-cw';
import { useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { FileThumbnail } from '#/components/files/FileThumbnail';
import { FileThumbnailBox } from '#/components/files/FileThumbnailBox';
import { InlineRenameInput } from '#/components/files/InlineRenameInput';
import { TransferBadgeGlyph } from '#/components/files/TransferBadgeGlyph';
import { TransferProgressBar } from '#/components/files/TransferProgressBar';
import { mergeClasses } from '#/utils/mergeClasses';
import { Sample } from './Sample';

/**
 * Each type also serves as the React key of its thumbnail, so an entry may appear only once.
 */
const TYPES = [
  'image/jpeg',
  'application/pdf',
  'application/msword',
  'application/vnd.ms-excel',
  'application/vnd.ms-powerpoint',
  'application/rtf',
  'application/zip',
  'text/plain',
  'audio/mpeg',
  'model/stl',
  'image/svg+xml',
  'application/vnd.oasis.opendocument.presentation',
  'video/mp4',
];

/**
 * Retrying and failed share an icon and differ by ground colour, while pending, retrying and
 * paused share a ground and differ by icon. The literal types from as const let status be passed
 * on as a known state and not as any string.
 */
const badges = [
  { status: 'pending', icon: Clock, ground: 'bg-secondary-600' },
  { status: 'uploading', icon: ArrowUp, ground: 'bg-primary-600' },
  { status: 'retrying', icon: RotateCw, ground: 'bg-secondary-600' },
  { status: 'paused', icon: Pause, ground: 'bg-secondary-600' },
  { status: 'succeeded', icon: Check, ground: 'bg-success-600' },
  { status: 'failed', icon: RotateCw, ground: 'bg-error-600' },
] as const;

/**
 * RenamedFile is used here above its declaration, which works because function declarations are
 * hoisted. The last thumbnail is described by a collection instead of a MIME type. Both progress
 * bars stand still at 0.456, a little under half, and differ only in tone.
 */
export const FilesSection = () => (
  <>
    <Sample title="أنواع الملفات">
      {TYPES.map((type) => (
        <FileThumbnailBox key={type} source={{ mime_type: type }} />
      ))}
      <FileThumbnailBox source={{ collection: 'profile_picture' }} />
    </Sample>
    <Sample title="ملف في طريقه">
      {badges.map(({ status, icon, ground }) => (
        <View key={status} className={mergeClasses('size-7 items-center justify-center rounded-full', ground)}>
          <TransferBadgeGlyph status={status} icon={icon} />
        </View>
      ))}
      {(['upload', 'download'] as const).map((tone) => (
        <View key={tone} className="size-28 items-center justify-center rounded-lg bg-background-200">
          <FileThumbnail source={{ mime_type: 'image/jpeg' }} iconSize="xl" />
          <TransferProgressBar active progress={0.456} tone={tone} />
        </View>
      ))}
    </Sample>
    <Sample title="تغيير الاسم في مكانه">
      <RenamedFile variant="grid" className="w-28" />
      <RenamedFile variant="list" className="w-72" />
    </Sample>
  </>
);

/**
 * Switches between a button showing the name and an input for changing it. The input is mounted
 * anew each time it opens, so it starts from the last committed name and not from a draft that was
 * cancelled.
 */
function RenamedFile({ variant, className }: { variant: 'grid' | 'list'; className: string }) {
  const [name, setName] = useState('صورة بانوراما قبل التحضير');
  const [isOpen, setIsOpen] = useState(false);
  return (
    <View className={className} testID={`rename-in-${variant}`}>
      {isOpen ? (
        <InlineRenameInput
          initialStem={name}
          extension=""
          variant={variant}
          onCommit={(next) => {
            // The new name is kept only in this component's state; no file is renamed.
            setName(next);
            // Committing has to close the input here, because isOpen alone decides which of the
            // two is shown.
            setIsOpen(false);
          }}
          onCancel={() => setIsOpen(false)}
        />
      ) : (
        <Button variant="outline" size="sm" className="h-auto" onPress={() => setIsOpen(true)}>
          <ButtonText>{name}</ButtonText>
        </Button>
      )}
    </View>
  );
}
