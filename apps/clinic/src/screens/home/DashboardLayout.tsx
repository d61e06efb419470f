import { Slot } from 'expo-router';
import { View } from 'react-native';
import { ScreenHeader } from '#/components/ScreenHeader';

/** Around the home page, for whoever sits at a computer: what is owed, what is to do, who comes today. */
export const DashboardLayout = () => (
  <View className="flex-1 bg-background-50">
    <ScreenHeader title="الصفحة الرئيسية" onBack={null} />
    <Slot />
  </View>
);
