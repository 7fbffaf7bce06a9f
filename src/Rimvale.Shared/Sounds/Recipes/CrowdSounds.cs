namespace Rimvale.Shared;

/// <summary>The sounds of the spectators.</summary>
static class CrowdSounds
{
    const string Vowels = "aeiou";

    /// <summary>The time that people take to see a basket, in seconds. Until then, only the net is heard.</summary>
    const float Reaction = 0.18f;

    /// <summary>Returns the sound of people who clap. They begin almost together and stop one by one.</summary>
    public static Clip Clap(Random random, int people, float seconds, float cheer = 0)
    {
        var hands = new SoundBuilder(Reaction + seconds + 0.9f, random);
        for (var i = 0; i < people; i++)
        {
            var (pitch, pace, volume) = (random.Between(900, 1900), random.Between(0.15f, 0.24f), random.Between(0.25f, 1));
            var end = seconds * random.Between(0.45f, 1);
            for (var at = random.Between(0, 0.25f); at < end; at += random.Near(pace, 0.12f))
                hands.Noise(random.Near(pitch, 0.1f), 0.03f, volume * Math.Min(1, 2 * (1.15f - at / end)),
                    narrowness: 1.6f, at: Reaction + at);
        }
        if (cheer > 0) hands.Add(Call(random, (int)(people * 1.2f), seconds, "ae", rise: 1.25f, pitch: 1.5f), Reaction, cheer);
        return hands.LowPass(4200).Reverb(0.45f, size: 1.7f).ToClip(cheer > 0 ? 0.4f : 0.48f);
    }

    /// <summary>Returns the sound of a crowd that shouts "Yeah!"</summary>
    public static Clip Cheer(Random random, float seconds) =>
        Call(random, 34, seconds, "ea", rise: 1.2f, pitch: 1.5f).LowPass(4200).Reverb(0.5f, size: 1.8f).ToClip(0.5f);

    /// <summary>Returns the sound of a crowd that claps for several seconds and shouts three times.</summary>
    public static Clip Triumph(Random random)
    {
        const float Seconds = 3.6f;
        var crowd = new SoundBuilder(Reaction + Seconds + 1, random);
        for (var i = 0; i < 40; i++)
        {
            var (pitch, pace, volume) = (random.Between(900, 1900), random.Between(0.15f, 0.24f), random.Between(0.25f, 1));
            for (var at = random.Between(0, 0.25f); at < Seconds * random.Between(0.8f, 1); at += random.Near(pace, 0.12f))
                crowd.Noise(random.Near(pitch, 0.1f), 0.03f, volume, narrowness: 1.6f, at: Reaction + at);
        }
        for (var call = 0; call < 3; call++)
            crowd.Add(Call(random, 36, 1.7f, call == 1 ? "ae" : "ea", rise: 1.2f, pitch: 1.5f), at: call * 0.95f, volume: 1.2f);
        return crowd.LowPass(4600).Reverb(0.45f, size: 1.8f).Drive(0.7f).ToClip(0.6f);
    }

    /// <summary>Returns the crowd's "Ooh!" for a ball that dances on the rim.</summary>
    public static Clip Rise(Random random) =>
        Call(random, 22, 0.9f, "uo", rise: 1.35f, pitch: 1.05f).LowPass(2600).Reverb(0.5f, size: 1.8f).ToClip(0.4f);

    /// <summary>Returns two soft thumps. They are high enough for small speakers.</summary>
    public static Clip Heartbeat(Random random) =>
        new SoundBuilder(0.5f, random).Tone(92, 0.09f, to: 52, attack: 0.006f)
            .Tone(78, 0.1f, to: 46, attack: 0.006f, volume: 0.7f, at: 0.17f).ToClip(0.5f);

    /// <summary>Returns the gasp of the crowd when the ball bounces off the rim.</summary>
    public static Clip Gasp(Random random)
    {
        var gasp = new SoundBuilder(1.1f, random);
        // Many people gasp, and not all at the same moment.
        for (var i = 0; i < 14; i++)
        {
            var pitch = random.Between(900, 1700);
            gasp.Noise(pitch, 0.16f, random.Between(0.3f, 0.8f), to: pitch * 1.7f, narrowness: 2.5f, attack: random.Between(0.07f, 0.13f),
                at: random.Between(0, 0.09f));
        }
        return gasp.Add(Call(random, 9, 0.34f, "oa", rise: 1.25f, pitch: 1.35f), at: 0.1f, volume: 0.5f)
            .LowPass(4500).Reverb(0.45f, size: 1.8f).ToClip(0.36f);
    }

    /// <summary>Returns the crowd's "Aww.", "ohh." or "ugh." for a ball that misses.</summary>
    public static Clip Sigh(Random random, int take)
    {
        ReadOnlySpan<(string Vowels, float Seconds, float Fall, float Pitch)> groans =
            [("ao", 0.85f, 0.72f, 1.1f), ("ou", 1.05f, 0.8f, 0.95f), ("eo", 0.7f, 0.66f, 1.15f), ("au", 0.95f, 0.62f, 1),
                ("oa", 0.6f, 0.85f, 0.9f)];
        var (vowels, seconds, fall, pitch) = groans[take];
        return Call(random, 20, seconds, vowels, fall, pitch).LowPass(2200).Reverb(0.5f, size: 1.8f).ToClip(0.26f);
    }

    /// <summary>Returns the crowd's "Aaawww..." for the end of a streak or for a lost match.</summary>
    public static Clip Heartbreak(Random random) => new SoundBuilder(3.2f, random)
        .Add(Call(random, 24, 0.4f, "ea", rise: 1.12f, pitch: 1.3f), volume: 0.7f)
        .Add(Call(random, 40, 2, "ao", rise: 0.55f, pitch: 1.3f), at: 0.3f)
        .LowPass(2600)
        .Reverb(0.55f, size: 1.9f)
        .ToClip(0.46f);

    /// <summary>
    /// Returns the sound of a crowd that stamps twice and shouts "hey!", up to three times. The longer the streak, the more people join in.
    /// </summary>
    /// <param name="step">0 for the third basket of a streak, 1 for the fifth, and 2 for the tenth and every fifth one after that.</param>
    public static Clip Streak(Random random, int step)
    {
        const float Beat = 0.26f;
        var calls = step + 1;
        var streak = new SoundBuilder(Reaction + calls * 2 * Beat + 2.2f + 0.7f * step, random);
        var people = 22 + 16 * step;
        for (var i = 0; i < calls; i++)
        {
            var at = Reaction + i * 2 * Beat;
            Stamp(at);
            Stamp(at + Beat / 2);
            // The last shout is longer.
            var seconds = i == calls - 1 ? 0.7f + 0.35f * step : 0.3f;
            streak.Add(Call(random, people, seconds, "ei", rise: 1.15f, pitch: 1.35f + 0.08f * i), at + Beat, volume: 1.1f);
        }
        var last = Reaction + (calls * 2 - 1) * Beat;
        ReadOnlySpan<string> notes = ["g4", "b4", "d5", "g5", "b5", "d6", "g6"];
        for (var i = 0; i < 3 + 2 * step; i++)
            streak.Add(BoardSounds.Mallet(random, Notes.Pitch(notes[i]), 0.7f), last + i * 0.07f, volume: 1.6f + 0.2f * step);
        if (step == 2) streak.Noise(5200, 1.6f, volume: 0.9f, attack: 0.01f, at: last);
        // For longer streaks, the crowd goes on shouting.
        if (step > 0)
            streak.Add(Call(random, people, 0.7f + 0.7f * step, "ea", rise: 1.15f, pitch: 1.5f), last + 0.45f, volume: 0.6f + 0.3f * step);
        return streak.LowPass(6000).Reverb(0.4f, size: 1.8f).Drive(0.2f + 0.06f * step).ToClip(0.46f);

        void Stamp(float at)
        {
            for (var i = 0; i < 6 + 4 * step; i++)
                streak.Tone(random.Near(95, 0.15f), 0.16f, to: 55, volume: 0.3f, attack: 0.004f, at: at + random.Between(0, 0.03f))
                    .Noise(420, 0.05f, volume: 0.3f, at: at + random.Between(0, 0.03f));
        }
    }

    static SoundBuilder Call(Random random, int people, float seconds, string vowels, float rise, float pitch)
    {
        var crowd = new SoundBuilder(seconds + 1, random);
        for (var i = 0; i < people; i++)
        {
            var own = (random.Next(2) == 0 ? random.Between(105, 160) : random.Between(190, 290)) * pitch;
            var length = seconds * random.Between(0.6f, 1);
            var envelope = new Envelope(length * 0.9f, attack: random.Between(0.05f, 0.16f), hold: length * 0.3f);
            new Throat().Call(
                crowd.Samples, random, (int)(random.Between(0, 0.16f) * SoundBuilder.Rate), envelope,
                random.Between(0.3f, 1), own, own * random.Near(rise, 0.08f), vowels[0], vowels[1]);
        }
        return crowd;
    }

    /// <summary>Returns a few sentences of one person, with pauses as if to listen.</summary>
    public static Clip Talk(Random random)
    {
        var talk = new SoundBuilder(3, random);
        var end = talk.Samples.Length / (float)SoundBuilder.Rate - 0.4f;
        var throat = new Throat();
        var own = random.Next(2) == 0 ? random.Between(95, 145) : random.Between(170, 240);
        for (var at = 0.02f; at < end; at += random.Between(0.2f, 0.7f))
        {
            var melody = random.Between(1.05f, 1.3f);
            for (var left = random.Next(3, 12); left > 0 && at < end; left--, melody = Math.Max(0.85f, melody * 0.97f))
            {
                var length = random.Between(0.1f, 0.24f);
                var pitch = own * melody * random.Near(1, 0.08f);
                throat.Call(
                    talk.Samples, random, (int)(at * SoundBuilder.Rate), new(length, attack: 0.03f, hold: length * 0.4f),
                    random.Between(0.4f, 1),
                    pitch, pitch * random.Near(0.97f), Vowels[random.Next(Vowels.Length)], Vowels[random.Next(Vowels.Length)]);
                at += length;
            }
        }
        return talk.ToClip(0.8f);
    }
}
