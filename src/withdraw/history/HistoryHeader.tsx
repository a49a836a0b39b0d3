/*
 * Gives the wallet history pages one header, with back button and logo, as a bar that is either
 * pinned or scrolls with the page.
 */
import type { Href } from 'expo-router';
import type { Animated } from 'react-native';
import { goBackOr } from '../../ui/goBack';
import { Image } from '../../ui/Image';
import { murnAssets } from '../../ui/murnAssets';
import { PinnedPageHeader } from '../../ui/PinnedPageHeader';
import { ScrollingPageHeader } from '../../ui/ScrollingPageHeader';

type Props = {
  title: string;
  /** Where back leads from a page that was opened by its address. */
  fallback: Href;
  /**
   * A page that shows both bars hands the same value to each, so they follow one scroll position.
   */
  scrollY: Animated.Value;
  pinned?: boolean;
};

export function Header({ title, fallback, scrollY, pinned = false }: Props) {
  const Bar = pinned ? PinnedPageHeader : ScrollingPageHeader;
  return (
    <Bar
      title={title}
      scrollY={scrollY}
      onBack={() => goBackOr(fallback)}
      right={
        <Image source={murnAssets.pnlLogo} contentFit="contain" style={{ width: 48, height: 24 }} />
      }
    />
  );
}
