import { Slot } from 'expo-router';
import { View } from 'react-native';
import { ScreenHeader } from '#/components/ScreenHeader';

/** The frame around the home page, which only browsers have. */
export const DashboardLayout = () => (
  <View className="flex-1 bg-background-50">
    <ScreenHeader title="الصفحة الرئيسية" onBack={null} />
    <Slot />
  </View>
);
