/*
 * Stands in for a screen that isn't built yet: a header with the given title, a picture and a line
 * that says so. The path decides whether the header gets a way back.
 */
import { usePathname } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { goBack } from '../ui/goBack';
import { Image } from '../ui/Image';
import { murnAssets } from '../ui/murnAssets';
import { PageHeader } from '../ui/PageHeader';
import { colors, textStyles } from '../ui/theme';

/**
 * Compared with the whole path: "/home" is a tab and gets no goBack, while a longer path such as
 * "/home/x" does.
 */
const TABS = ['/home', '/search', '/community', '/insights', '/profile'];

export function PlainPage({ title }: { title: string }) {
  const isTab = TABS.includes(usePathname());
  return (
    <View style={styles.page}>
      <PageHeader title={title} onBack={isTab ? undefined : goBack} />
      <View style={styles.middle}>
        <Image source={murnAssets.murn} style={styles.picture} contentFit="contain" />
        <Text style={styles.text}>This screen isn’t in this build yet.</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 16, paddingBottom: 120 },
  picture: { width: 120, height: 120 },
  text: {
    paddingHorizontal: 24,
    ...textStyles.body,
    textAlign: 'center',
    color: colors.textMid,
  },
});
