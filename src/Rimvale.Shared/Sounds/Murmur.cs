namespace Rimvale.Shared;

/// <summary>
/// The murmur of the crowd before and between the shots. Each person says random sentences, each in another voice and from another place,
/// with pauses of random lengths, so that the sound never repeats. At times, only about half of the people are talking.
/// </summary>
public sealed class Murmur(Random random) : GeneratedClip(SoundBuilder.Rate)
{
    const float Volume = 0.16f / short.MaxValue;
    const float Echo = 0.5f;
    const float LongestPause = 5;

    /// <summary>The time until the crowd is fully excited, in seconds.</summary>
    const float ExcitementTime = 7;

    // The crowd's mood, volume and speed of speech at full excitement. Voices that are played faster also sound higher.
    const float ExcitedMood = 1.2f;
    const float ExcitedVolume = 2;
    const float ExcitedSpeed = 1.18f;

    /// <summary>The time after which the crowd's mood changes, in seconds. The mood is how much people talk.</summary>
    const float MoodTime = 9;

    readonly Talker[] _talkers =
        [.. Enumerable.Range(0, 24).Select(_ => new Talker { Pause = (int)(random.Between(0, 2) * SoundBuilder.Rate) })];
    readonly ReverbFilter _left = new(1.8f);
    readonly ReverbFilter _right = new(1.8f, side: 1);
    Filter _leftTone;
    Filter _rightTone;
    float _mood = 0.7f;
    float _nextMood = 0.7f;
    float _moodLeft;
    float _excitement;

    /// <summary>Whether something is about to happen. While this is true, the crowd gets louder, up to a limit.</summary>
    public bool IsExcited { get; set; }

    public override void Play(Span<float> samples)
    {
        samples.Clear();
        ChangeMood(samples.Length / 2f / Rate);
        foreach (var talker in _talkers) Talk(talker, samples);
        _leftTone.Tune(2400, 0.7f, Rate);
        _rightTone.Tune(2400, 0.7f, Rate);
        var volume = Volume * float.Lerp(1, ExcitedVolume, _excitement);
        for (var i = 0; i < samples.Length; i += 2)
        {
            _leftTone.Next(samples[i] + Echo * _left.Next(samples[i]));
            _rightTone.Next(samples[i + 1] + Echo * _right.Next(samples[i + 1]));
            (samples[i], samples[i + 1]) = (volume * _leftTone.Low, volume * _rightTone.Low);
        }
    }

    void ChangeMood(float seconds)
    {
        _excitement = Math.Clamp(_excitement + (IsExcited ? seconds : -seconds) / ExcitementTime, 0, 1);
        _moodLeft -= seconds;
        if (_moodLeft <= 0) (_moodLeft, _nextMood) = (MoodTime, random.Between(0.35f, 1));
        _mood += (_nextMood - _mood) * seconds / MoodTime * 2;
    }

    void Talk(Talker talker, Span<float> samples)
    {
        for (var i = 0; i < samples.Length; i += 2)
        {
            if (talker.Pause > 0)
            {
                talker.Pause--;
                continue;
            }
            talker.Sentence ??= Begin(talker);
            var sentence = talker.Sentence.Samples;
            var place = (int)talker.Place;
            if (place + 1 >= sentence.Length)
            {
                talker.Sentence = null;
                talker.Pause = (int)(random.Between(0.2f, LongestPause) * (1.3f - float.Lerp(_mood, ExcitedMood, _excitement)) * Rate);
                continue;
            }
            var sample = float.Lerp(sentence[place], sentence[place + 1], talker.Place - place);
            samples[i] += sample * talker.Left;
            samples[i + 1] += sample * talker.Right;
            talker.Place += talker.Speed;
        }
    }

    Clip Begin(Talker talker)
    {
        (talker.Place, talker.Speed) = (0, random.Between(0.85f, 1.2f) * float.Lerp(1, ExcitedSpeed, _excitement));
        var (right, left) = MathF.SinCos((random.Between(-0.9f, 0.9f) + 1) * MathF.PI / 4);
        var volume = random.Between(0.25f, 1);
        (talker.Left, talker.Right) = (left * volume, right * volume);
        return Sounds.Talk[random.Next(Sounds.Talk.Count)];
    }

    sealed class Talker
    {
        public Clip? Sentence { get; set; }
        public float Place { get; set; }
        public float Speed { get; set; }
        public float Left { get; set; }
        public float Right { get; set; }

        /// <summary>The number of samples until this person speaks again.</summary>
        public int Pause { get; set; }
    }
}
