using Rimvale.Rules.Cards;

namespace Rimvale.Game;

partial class BoxRewardsAnimationPanel
{
    /// <summary>
    /// A reward that leaps out of the box. Cards come face down, and epic and legendary ones stay so for a moment, to build up suspense.
    /// </summary>
    sealed class Reveal
    {
        /// <summary>
        /// The minimum time for which an epic or legendary card is shown after it was turned over, in real seconds. Only the Skip button
        /// can shorten it.
        /// </summary>
        const float LookSeconds = 0.35f;

        readonly BoxRewardsAnimationPanel _screen;
        readonly BoxRewardsInfo _info;
        readonly int _number;
        readonly CARD_BALL_TYPE _rarity;
        readonly SceneObject _holder;
        readonly SceneObject? _back;
        readonly RewardItem _item;
        Tween? _suspense;
        Tween? _turn;
        Voice? _rise;
        double? _told;

        public Reveal(BoxRewardsAnimationPanel screen, BoxRewardsInfo info, int number)
        {
            (_screen, _info, _number) = (screen, info, number);
            _rarity = info.rewardType == SG_REWARD_TYPE.COINS ? CARD_BALL_TYPE.LEGENDRAY : RewardItem.RarityOf(screen.game, info);
            var sheet = screen.Part("Reveal");
            _holder = sheet.Object;
            _holder.WorldPosition = screen._box.Mouth;
            _holder.Scale = new(0.3f);
            _item = RewardItem.Build(sheet, screen.game, info, isTile: false);
            if (info.rewardType == SG_REWARD_TYPE.CARD)
            {
                _back = sheet.Picture("cards/back").Object;
                _back.Position = Vector2.Zero;
                _item.Object.IsOn = false;
            }
            _holder.TweenPosition(Middle, LeapSeconds).Ease(Easing.OutBack).InRealTime();
            _holder.TweenScale(RevealScale, LeapSeconds).Ease(Easing.OutBack).InRealTime();
            if (Wait is var seconds and > 0) BeginSuspense(seconds);
            else Turn(0.08f);
        }

        /// <summary>The seconds for which a face-down card trembles before it is turned over.</summary>
        float Wait => _back is null ? 0 : _rarity switch
        {
            CARD_BALL_TYPE.EPIC => 0.8f,
            CARD_BALL_TYPE.LEGENDRAY => 1.3f,
            _ => 0,
        };

        /// <summary>
        /// Skips the wait while a card is face down. Returns true if the tap must not bring the next reward yet, because the player hasn't
        /// had time to see this one.
        /// </summary>
        public bool Hurry()
        {
            if (_suspense is null) return false;
            if (!_suspense.IsDone) _suspense.Finish();
            else if (_told is null) _turn?.Finish();
            else return _screen.Clock.RealNow - _told < LookSeconds;
            return true;
        }

        public void Leave()
        {
            _suspense?.Stop();
            _turn?.Stop();
            _rise?.Stop(0.05f);
            _holder.StopTweens();
            _holder.TweenRotation(24, LeaveSeconds).InRealTime();
            _holder.TweenScale(0.3f, LeaveSeconds).Ease(Easing.InQuad).InRealTime();
            _holder.TweenPosition(Place(-160, -120), LeaveSeconds).Ease(Easing.InQuad).InRealTime().Then(_holder.Destroy);
        }

        void BeginSuspense(float seconds)
        {
            _screen.Darken();
            _rise = _screen._sounds.Play(Sounds.Suspenseful[_rarity == CARD_BALL_TYPE.LEGENDRAY ? 1 : 0]);
            _suspense = _back!.TweenNumber(0, 1, seconds, part =>
            {
                _back!.Rotation = 5 * part * MathF.Sin(part * seconds * 60);
                _back.Scale = new(1 + 0.08f * part * part);
            }).Delay(LeapSeconds * 0.6f).InRealTime().Then(() => Turn(0));
            _screen.Shine(_rarity, 0.5f);
        }

        /// <summary>Turns a card over after a delay. A reward without a back only swings into its position.</summary>
        void Turn(float delay)
        {
            const float Seconds = 0.22f;
            _rise?.Stop(0.05f);
            if (_back is null)
            {
                _holder.Rotation = -14;
                _holder.TweenRotation(0, LeapSeconds).Ease(Easing.OutBack).InRealTime();
                _turn = _holder.TweenNumber(0, 1, 0.12f, static _ => { }).InRealTime().Then(Tell);
                return;
            }
            _back.Rotation = 0;
            _item.Object.Rotation = 3;
            _turn = _back.TweenNumber(0, 1, Seconds, part =>
            {
                var width = Math.Max(0.02f, MathF.Abs(MathF.Cos(part * MathF.PI)));
                _back.Scale = _item.Object.Scale = new(width, 1);
                _back.IsOn = part < 0.5f;
                _item.Object.IsOn = part >= 0.5f;
                if (part >= 0.5f && _told is null) Tell();
            }).Delay(delay).InRealTime();
        }

        /// <summary>Announces the reward with light and sounds. Epic and legendary cards and balls get more effects.</summary>
        void Tell()
        {
            _told = _screen.Clock.RealNow;
            var sounds = _screen._sounds;
            _item.Announce();
            _screen.Shine(_rarity);
            sounds.playSound(_info.rewardType switch
            {
                SG_REWARD_TYPE.COINS => SoundId.SOUND_ID_BOX_OPEN_COINS,
                SG_REWARD_TYPE.CASH => SoundId.SOUND_ID_BOX_OPEN_GEMS,
                SG_REWARD_TYPE.BALL => SoundId.SOUND_ID_BOX_OPEN_BALL,
                _ => SoundId.SOUND_ID_BOX_OPEN_CARD,
            }, 0.7f);
            if (_info.rewardType is SG_REWARD_TYPE.COINS or SG_REWARD_TYPE.CASH)
                _screen.Shower(_screen.game.commonCardResourceManager.GetCoinOrGemIcon(_info.rewardType)!);
            if (_info.rewardType is SG_REWARD_TYPE.COINS or SG_REWARD_TYPE.CASH || RankOf(_rarity) < RankOf(CARD_BALL_TYPE.EPIC))
            {
                // The notes rise from reward to reward, until the highest is reached.
                sounds.Play(Sounds.RewardSteps[Math.Min(_number, Sounds.RewardSteps.Count - 1)], 0.8f);
                return;
            }
            _screen.Flash(_rarity);
            _screen.Celebrate(_rarity);
            _screen.Stage.Object.ShakePosition(new(10, 14), 0.4f).InRealTime();
            sounds.Play(_rarity == CARD_BALL_TYPE.LEGENDRAY ? Sounds.LegendaryReward : Sounds.EpicReward);
            if (_screen.game.rgVDDataHolder.GetCardItemWithID(_info.id)?.type == CARD_TYPE.VAMPIRE_BUCKETS) _screen.LetBatsOut();
        }
    }
}
