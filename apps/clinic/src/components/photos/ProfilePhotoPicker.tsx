/*
 * Shows a person's photo, or a placeholder icon, with buttons to choose and remove it. The picture
 * belongs to the caller: choosing and removing only call `onChange`, and the view follows `value`.
 * Pressing the photo or the button runs `pick`, which waits for `pickAvatarImage`; that relies on
 * `chooseSquare` for the crop, whose layer appears through the `ChooseSquareModal` rendered at the
 * end. Without that modal, the crop step would have nowhere to appear.
 */
import ImageIcon from 'lucide-react-native/icons/image';
import Trash from 'lucide-react-native/icons/trash-2';
import User from 'lucide-react-native/icons/user';
import { useState } from 'react';
import { Image, Pressable, View } from 'react-native';
import { type Picture, pickSquarePicture } from '#/device/images';
import { createLogger } from '#/library/logging/createLogger';
import { mergeClasses } from '#/utils/mergeClasses';
import { Button, ButtonIcon, ButtonText } from '../Button';
import { FieldMessage } from '../Field';
import { Icon } from '../Icon';
import { SensitiveMedia } from '../sensitive/SensitiveText';
import { ChooseSquareModal, chooseSquare } from './chooseSquare';

const logger = createLogger('ProfilePhotoPicker');

/** Lets the user choose a photo and crop it to a square; null if they cancel. */
export const pickAvatarImage = (): Promise<Picture | null> => pickSquarePicture(chooseSquare);

type Props = {
  value: Picture | null;
  /**
   * Gets null only for a removal; a cancelled choice doesn't call it.
   */
  onChange: (picture: Picture | null) => void;
  /**
   * Also the stem of the buttons' ids, with `-button` and `-remove` added.
   */
  testID?: string;
};

/** A person's own picture, which they can choose, change and remove. */
export function ProfilePhotoPicker({ value, onChange, testID = 'profile-image-picker' }: Props) {
  const [error, setError] = useState<string>();
  const label = value ? 'تغيير الصورة' : 'اختيار صورة';
  const pick = async () => {
    // Clears the message of an earlier attempt, so that it is gone even if the user now cancels.
    setError(undefined);
    try {
      const picture = await pickAvatarImage();
      // Null means cancelled here but removed in `onChange`, so passing it on would delete the
      // present photo.
      if (picture) onChange(picture);
    } catch (failure) {
      logger.warn('A picked file could not be shown', failure);
      setError('تعذّر عرض هذا الملف كصورة. يمكن اختيار صورة أخرى، مثل JPG أو PNG.');
    }
  };
  return (
    <View className="items-center gap-2">
      <Pressable
        role="button"
        aria-label={label}
        testID={testID}
        onPress={pick}
        className={mergeClasses(
          'size-[88px] items-center justify-center overflow-hidden rounded-[44px] active:bg-background-200 web:hover:bg-background-100',
          !value && 'border border-outline-400 border-dashed',
        )}
      >
        {value ? (
          <SensitiveMedia>
            <Image source={{ uri: value.uri }} alt="الصورة الشخصية" className="h-full w-full" />
          </SensitiveMedia>
        ) : (
          <Icon as={User} className="size-10 text-typography-600" />
        )}
      </Pressable>
      <View className="flex-row items-center gap-2">
        <Button variant="outline" size="sm" testID={`${testID}-button`} onPress={pick}>
          <ButtonIcon as={ImageIcon} />
          <ButtonText>{label}</ButtonText>
        </Button>
        <Button
          variant="outline"
          action="negative"
          size="sm"
          isDisabled={!value}
          aria-label="إزالة الصورة"
          testID={`${testID}-remove`}
          className="w-9 px-0"
          onPress={() => {
            // A message about a file that failed would make no sense beside the emptied picture.
            setError(undefined);
            onChange(null);
          }}
        >
          <ButtonIcon as={Trash} />
        </Button>
      </View>
      <FieldMessage error={error} className="mb-2" />
      <ChooseSquareModal />
    </View>
  );
}
