/*
 * Shows topic tiles that can be ticked in any number and saves the choice on Continue. The picks
 * live in setup, so a tile only reports a tap and is drawn again from the new picks. Skip moves on
 * to the same follows step without sending the picks to the profile.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { haptics } from '../../platform/haptics';
import { Cta } from '../../ui/Cta';
import { Icon } from '../../ui/Icon';
import { Image } from '../../ui/Image';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { type MurnAssetKey, murnAssets } from '../../ui/murnAssets';
import { StepPage } from '../../ui/StepPage';
import { colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { WizardChrome } from '../../ui/WizardChrome';
import type { StepProps } from './useSetup';

type Tile = { topic: string; label: string; art: MurnAssetKey };

/**
 * The topic is the value that is picked and saved, the label only what is read on the tile, and
 * the two can differ: 'entertainment' shows as Celebs and 'science' as Tech. Changing a label is a
 * matter of wording, but changing a topic changes what goes into the profile.
 */
export const INTEREST_TILES: readonly Tile[] = [
  { topic: 'sports', label: 'Sports', art: 'tile2Sports' },
  { topic: 'politics', label: 'Politics', art: 'tile2Politics' },
  { topic: 'news', label: 'News', art: 'tile2News' },
  { topic: 'memes', label: 'Memes', art: 'tile2Memes' },
  { topic: 'crypto', label: 'Crypto', art: 'tile2Crypto' },
  { topic: 'entertainment', label: 'Celebs', art: 'tile2Celebs' },
  { topic: 'science', label: 'Tech', art: 'tile2Science' },
];

export function InterestsStep({ setup }: StepProps) {
  const { picks, go } = setup;
  // The step moves on without waiting for the sync, so a slow connection does not hold the user
  // here. The picks are sent as a fresh array, which is empty when nothing was ticked.
  const save = () => {
    setup.account.syncProfile({ topics: [...picks] });
    go('follows');
  };
  return (
    <WizardChrome
      progress={1}
      title="What are  you into?"
      subtitle={'Pick topics to personalize your feed.\nYou can always change these later.'}
      onBack={() => go('welcome')}
      onSkip={() => go('follows')}
    >
      <StepPage footer={<Cta label="Continue" onPress={save} />}>
        <View style={styles.grid}>
          {INTEREST_TILES.map(({ topic, ...tile }) => (
            <TopicTile
              key={topic}
              {...tile}
              picked={picks.includes(topic)}
              onPress={() => setup.togglePick(topic)}
            />
          ))}
        </View>
      </StepPage>
    </WizardChrome>
  );
}

/**
 * The topic stays with the parent, which uses it as key and in the onPress closure, so a tile
 * never needs to know which topic it stands for.
 */
type TileProps = Omit<Tile, 'topic'> & { picked: boolean; onPress: () => void };

function TopicTile({ label, art, picked, onPress }: TileProps) {
  return (
    <InteractionPressable
      accessibilityRole="checkbox"
      accessibilityLabel={label}
      accessibilityState={{ checked: picked }}
      onPress={() => {
        // The haptic comes first, so the tap is felt before the change of picks is handled.
        haptics.selection();
        onPress();
      }}
      style={[styles.tile, picked && styles.picked]}
    >
      <Image {...unspoken} source={murnAssets[art]} contentFit="cover" style={styles.art} />
      <LinearGradient colors={['rgba(3,7,18,0)', 'rgba(3,7,18,0.72)']} style={styles.shade} />
      <Text style={styles.label}>{label}</Text>
      <View style={[styles.tick, picked && styles.ticked]}>
        {picked ? <Icon source={murnAssets.iconCheckSm} size={14} color={colors.onBrand} /> : null}
      </View>
    </InteractionPressable>
  );
}

const RADIUS = 24;

/**
 * Two tiles of 48.4% fill a row and leave 3.2% as the gap between them; seven tiles make four
 * rows, the last with one tile at the left. The border is 3 wide even when transparent, so picking
 * a tile recolours it without moving its content, and the art's radius is 24 - 3 = 21 to follow
 * the inside of that border.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 12 },
  tile: {
    width: '48.4%',
    height: 232,
    borderRadius: RADIUS,
    borderWidth: 3,
    borderColor: 'transparent',
    overflow: 'hidden',
    justifyContent: 'flex-end',
  },
  picked: { borderColor: colors.brand },
  art: { ...StyleSheet.absoluteFill, borderRadius: RADIUS - 3 },
  shade: { position: 'absolute', left: 0, right: 0, bottom: 0, height: '34%' },
  label: { ...textStyles.heading, padding: 14, color: colors.white },
  tick: {
    position: 'absolute',
    top: 10,
    right: 10,
    width: 26,
    height: 26,
    borderRadius: 13,
    borderWidth: 2,
    borderColor: colors.white,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.scrimLow,
  },
  ticked: { borderColor: colors.brand, backgroundColor: colors.brand },
});
