import Check from 'lucide-react-native/icons/check';
import {
  Children,
  cloneElement,
  createContext,
  Fragment,
  isValidElement,
  type ReactElement,
  type ReactNode,
  useContext,
} from 'react';
import { Pressable, type TextProps, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon, type IconComponent } from '../Icon';
import { Text } from '../Text';
import { popups } from './popups';

type MenuState = {
  isPopup: boolean;
  closeOnSelect: boolean;
  onAction?: (key: string) => void;
  close: () => void;
};
export const MenuContext = createContext<MenuState>({ isPopup: false, closeOnSelect: true, close: () => {} });

const itemLook = 'flex min-h-11 shrink-0 flex-row items-center gap-3 px-4 py-1.5';
/** React Native doesn't know "menuitemcheckbox", the role that browsers need in a menu. */
const CHECKABLE_ROLE = (popups ? 'menuitemcheckbox' : 'checkbox') as 'checkbox';
const InDangerContext = createContext(false);

type MenuItemProps = {
  /** What is typed to jump to the item. */
  textValue?: string;
  onPress?: () => void;
  isDisabled?: boolean;
  /** Whether the item is ticked; undefined for items that can't be. */
  isChecked?: boolean;
  isDestructive?: boolean;
  testID?: string;
  className?: string;
  children?: ReactNode;
  /** The React key of the element, which the menu passes on. */
  actionKey?: string | null;
};

function Item({
  textValue,
  onPress,
  isDisabled = false,
  isChecked,
  isDestructive = false,
  testID,
  className,
  children,
  actionKey,
}: MenuItemProps) {
  const { isPopup, closeOnSelect, onAction, close } = useContext(MenuContext);
  const choose = () => {
    onPress?.();
    if (actionKey != null) onAction?.(actionKey);
  };
  const content = (
    <InDangerContext.Provider value={isDestructive}>
      {isChecked !== undefined && <CheckMark isShown={isChecked} />}
      {children}
    </InDangerContext.Provider>
  );
  if (isPopup && popups) {
    return (
      <popups.MenuItem
        textValue={textValue}
        isDisabled={isDisabled}
        isChecked={isChecked}
        testID={testID}
        className={mergeClasses(itemLook, className)}
        onSelect={(keepOpen) => {
          if (!closeOnSelect) keepOpen();
          choose();
        }}
      >
        {content}
      </popups.MenuItem>
    );
  }
  return (
    <Pressable
      role={isChecked === undefined ? 'menuitem' : CHECKABLE_ROLE}
      aria-checked={isChecked}
      disabled={isDisabled}
      testID={testID}
      className={mergeClasses(itemLook, 'active:bg-background-100', isDisabled && 'opacity-40', className)}
      onPress={() => {
        // The menu closes first, so that it doesn't cover what the choice opens.
        if (closeOnSelect) close();
        choose();
      }}
    >
      {content}
    </Pressable>
  );
}

/** It takes the same room whether or not it is shown. */
const CheckMark = ({ isShown }: { isShown: boolean }) => (
  <View className="size-5">{isShown && <Icon as={Check} className="size-5 text-primary-700" />}</View>
);

function Label({ className, ...props }: TextProps) {
  const isDestructive = useContext(InDangerContext);
  return (
    <Text
      className={mergeClasses('shrink text-sm', isDestructive ? 'text-error-600' : 'text-typography-900', className)}
      {...props}
    />
  );
}

function MenuIcon({ as, className }: { as: IconComponent; className?: string }) {
  const isDestructive = useContext(InDangerContext);
  return (
    <Icon
      as={as}
      className={mergeClasses('size-5', isDestructive ? 'text-error-600' : 'text-typography-600', className)}
    />
  );
}

function Separator() {
  const { isPopup } = useContext(MenuContext);
  if (isPopup && popups) return <popups.MenuSeparator />;
  return <View className="my-1.5 h-px bg-outline-100" />;
}

/** A group of entries under a heading. */
const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <View role="group" aria-label={title}>
    <Text aria-hidden className="px-4 pt-3 pb-1 font-medium text-typography-500 text-xs">
      {title}
    </Text>
    {children}
  </View>
);

export const menuParts = { Item, Label, Icon: MenuIcon, CheckMark, Separator, Section };
export type MenuChildren = ReactNode | ((parts: typeof menuParts) => ReactNode);

/** Copies each item's React key into its props, since components can't read it: `onAction` gets the chosen one. */
const handKeysOver = (children: ReactNode): ReactNode =>
  Children.map(children, (child) => {
    if (!isValidElement<{ children?: ReactNode }>(child)) return child;
    if (child.type === Fragment) return handKeysOver(child.props.children);
    if (child.type === Section || child.type === View) {
      return cloneElement(child, undefined, handKeysOver(child.props.children));
    }
    return child.type === Item ? cloneElement(child as ReactElement<MenuItemProps>, { actionKey: child.key }) : child;
  });

export const renderMenuItems = (children: MenuChildren) =>
  handKeysOver(typeof children === 'function' ? children(menuParts) : children);
