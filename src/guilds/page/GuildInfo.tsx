import { StyleSheet, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { guildStatTriple } from '../../people/guilds/guildFigures';
import { EdgeScrollView } from '../../ui/EdgeScrollView';
import { Notice } from '../../ui/Notice';
import { BonusGuildCard } from '../bonus/BonusGuildCard';
import { GuildBadges } from './GuildBadges';
import { GuildHeader } from './GuildHeader';
import { GuildPortfolioCard } from './GuildPortfolioCard';
import { InviteLink } from './InviteLink';
import { RemovedMembers } from './RemovedMembers';
import { TopMembers } from './TopMembers';
import { type GuildPart, useGuildTitle, usePageState } from './useGuildPage';

const SIDE = 12;

type Props = GuildPart & { onEdit: () => void };

/** What members see as "Info" and visitors as "Activity". */
export function GuildInfo({ page, onEdit }: Props) {
  const { bottom } = useSafeAreaInsets();
  const { width } = useWindowDimensions();
  const isMember = usePageState(page, 'role') !== null;
  const stats = usePageState(page, 'stats');
  const guild = usePageState(page, 'guild');
  return (
    <EdgeScrollView
      refreshing={usePageState(page, 'refreshing')}
      onRefresh={page.refresh}
      paddingBottom={bottom + 24}
      contentContainerStyle={styles.content}
    >
      <GuildHeader page={page} onEdit={onEdit} />
      <BonusGuildCard
        guildId={page.guildId}
        width={width - 2 * SIDE}
        joined={isMember}
        onJoin={page.join}
      />
      <InviteLink page={page} />
      <RemovedMembers page={page} />
      <GuildBadges page={page} />
      <TopMembers page={page} />
      <GuildPortfolioCard
        name={useGuildTitle(page)}
        stats={guildStatTriple(stats)}
        avatarUri={guild?.avatarUrl}
      />
      {isMember ? null : (
        <Notice title="No recent activity" text="Members’ trades will show up here." />
      )}
    </EdgeScrollView>
  );
}

const styles = StyleSheet.create({ content: { paddingHorizontal: SIDE, paddingTop: 12, gap: 24 } });
