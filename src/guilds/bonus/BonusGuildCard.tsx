/*
 * Chooses the one bonus card a guild's page shows, or none. `bonusGuildCard` turns the bonus view,
 * the guild and the membership into a model, and the checks below go through it in order of
 * precedence.
 */
import { BonusHomeCard, CalmCard } from '../../people/guildBonus/BonusHomeCard';
import { BONUS_ART } from '../../people/guildBonus/bonusArt';
import { BONUS_TAGLINE, spots } from '../../people/guildBonus/bonusProgress';
import { useGuildBonusScreens } from '../../people/guildBonus/useGuildBonus';
import { BonusNoticeCard } from './BonusNoticeCard';
import { bonusGuildCard } from './bonusOfGuild';
import { StepsTracker } from './StepsTracker';

type Props = { guildId: string; width: number; joined: boolean; onJoin: () => void };

/** What a guild's page says of the bonus. */
export function BonusGuildCard({ guildId, width, joined, onJoin }: Props) {
  const { view, end } = useGuildBonusScreens();
  const model = bonusGuildCard(view, guildId, joined);
  if (!model) return null;
  // A notice about this guild comes before the general end of the bonus, which in turn replaces
  // the tracker, the promo and the home card. Swapping the two checks would hide the guild's own
  // notice.
  if (model.kind === 'notice') return <BonusNoticeCard notice={model.notice} width={width} />;
  if (end) return <BonusNoticeCard notice={end} width={width} />;
  switch (model.kind) {
    case 'tracker':
      return <StepsTracker variant="guild" width={width} />;
    case 'promo':
      return (
        <CalmCard
          width={width}
          art={BONUS_ART.dollar10}
          kicker={`Guild bonus · ${spots(model.spotsLeft)} left`}
          title={BONUS_TAGLINE}
          cta="Join"
          onPress={onJoin}
        />
      );
    // The remaining kinds need nothing but their name.
    default:
      return <BonusHomeCard model={{ kind: model.kind }} width={width} />;
  }
}
