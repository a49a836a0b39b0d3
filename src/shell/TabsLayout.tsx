import { Tabs } from 'expo-router';
import { Platform } from 'react-native';
import { enableScreens } from 'react-native-screens';
import { TabBar } from '../ui/TabBar';

// A phone puts a tab that was left out of sight by itself; a browser only when it is asked to.
if (Platform.OS === 'web') enableScreens();

export function TabsLayout() {
  return (
    <Tabs
      screenOptions={{ headerShown: false, animation: 'shift' }}
      tabBar={({ state, navigation }) => <TabBar state={state} navigation={navigation} />}
    >
      <Tabs.Screen name="home" />
      <Tabs.Screen name="search" />
      <Tabs.Screen name="community" />
      <Tabs.Screen name="insights" />
      <Tabs.Screen name="profile" />
    </Tabs>
  );
}
