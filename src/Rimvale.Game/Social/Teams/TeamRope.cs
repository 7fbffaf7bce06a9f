namespace Rimvale.Game;

/// <summary>
/// The rope on which teams hang as pennants. It can be scrolled sideways, and a gull sits on it. The chosen team's pennant is replaced by a
/// panel with its details.
/// </summary>
sealed class TeamRope(MainGameHandler game, TeamSearch search) : Component, IUIParent
{
    // Points of the design sheet, from the left and from the top.
    const float RopeY = 264;
    const float PegY = RopeY - 2;
    const float PennantY = RopeY + 12;
    const float Begin = 220;
    const float ViewHeight = 600;
    const float ViewMiddle = 532;

    /// <summary>The distance from one peg to the next.</summary>
    const float Pitch = 264;

    // The panel hangs on two pegs of its own. FirstHold and Unfolded are their distances from the left end of the panel's section of the
    // rope. That section is also longer than a pennant's by Unfolded.
    const float Unfolded = 324;
    const float FirstHold = 60;

    // The position of the team's panel on the tab for players who have a team: the panel's middle, and its upper edge. After the player has
    // joined a team, the panel on the rope moves there.
    const float OwnSheetX = 1592;
    const float OwnSheetY = 160;

    // Real seconds.
    const float FoldSeconds = 0.15f;
    const float UnfoldSeconds = 0.25f;
    const float ArriveSeconds = 0.4f;
    const float PennantDelay = 0.05f;

    static readonly Vector2 Folded = new(Pennant.Width / TeamSheet.Width, Pennant.Height / TeamSheet.Height);

    readonly List<Hanging> _hangings = [];
    readonly List<SceneObject> _pieces = [];
    readonly List<SceneObject> _pegs = [];
    ScrollView _scroll = null!;
    Area _rope = null!;
    Area _cloths = null!;
    Area _front = null!;

    /// <summary>The team that the panel shows, in place of the team's pennant. Null if there are no teams.</summary>
    Hanging? _open;
    Routine? _turn;
    Vector2 _window;
    int _usedPieces;
    int _usedPegs;

    public TeamSheet Sheet { get; private set; } = null!;

    public RopeGull Gull { get; private set; } = null!;

    /// <summary>Replaces all teams on the rope. The first one is shown in the panel.</summary>
    public void Show(IReadOnlyList<ExistingClans> teams)
    {
        _turn?.Stop();
        foreach (var hanging in _hangings) hanging.Pennant?.Object.Destroy();
        _hangings.Clear();
        _hangings.AddRange(teams.Select(static team => new Hanging(team)));
        _open = _hangings.FirstOrDefault();
        Sheet.Object.StopTweens();
        Sheet.Object.IsOn = _open is not null;
        if (_open is not null)
        {
            _open.Part = 1;
            Sheet.Show(_open.Team);
            Unfold(delay: 0.1f);
        }
        Arrange();
        _scroll.NormalizedPosition = new(0, 1);
        for (var i = 0; i < _hangings.Count; i++)
            if (_hangings[i] != _open)
                _hangings[i].Pennant?.Unroll(PennantDelay * i);
    }

    /// <summary>Adds the new teams behind the others.</summary>
    /// <param name="teams">All teams, the new ones last.</param>
    public void Add(IReadOnlyList<ExistingClans> teams)
    {
        var before = _hangings.Count;
        _hangings.AddRange(teams.Skip(before).Select(static team => new Hanging(team)));
        Arrange();
        foreach (var hanging in _hangings.Skip(before)) hanging.Pennant?.Unroll(0);
    }

    /// <summary>Lets the rope swing in from the right.</summary>
    public void Arrive()
    {
        Object.StopTweens();
        Object.Position = new(_window.X, 0);
        Object.TweenPosition(Vector2.Zero, ArriveSeconds).Ease(Easing.OutBack).InRealTime();
    }

    /// <summary>Rolls up the pennants, and fades the rope out.</summary>
    /// <param name="isJoined">
    /// Whether the player has joined the team in the panel. The panel then moves to where the player's own team is shown.
    /// </param>
    public void Leave(bool isJoined)
    {
        _turn?.Stop();
        foreach (var hanging in _hangings)
            if (hanging.Pennant is { Object.IsOn: true } pennant)
                pennant.RollUp();
        foreach (var part in (IUIParent[])[_rope, _front, Gull]) part.Object.Add(new Tint()).TweenAlpha(0, 0.2f).InRealTime();
        var sheet = Sheet.Object;
        sheet.StopTweens();
        sheet.Get<Tint>().TweenAlpha(0, 0.12f).Delay(isJoined ? 0.2f : 0).InRealTime();
        if (!isJoined) return;
        SoundManager.Of(Host).playSound(SoundId.SOUND_ID_FEEDBACK_POSITIVE);
        var content = _scroll.Content;
        var goal = new Vector2(OwnSheetX + _scroll.Area.Min.X - content.Object.Position.X - content.Min.X, -OwnSheetY);
        sheet.TweenPosition(goal, 0.3f).Ease(Easing.InOutCubic).InRealTime();
    }

    protected override void OnCreated()
    {
        _scroll = this.SideScroll(View.Size.X, ViewHeight);
        // The gull extends above the view, so don't clip it.
        _scroll.Area.ClipsContent = false;
        // Vertical drags turn the menu's pages, because the rope only scrolls sideways.
        _scroll.Margin = Begin;
        _scroll.OuterScrollView = Object.Parent!.FindAbove<ScrollView>();
        var all = _scroll.Content.Part("All").AtLeft(0, ViewMiddle);
        (_rope, _cloths, _front) = (all.Part("Rope"), all.Part("Pennants"), all.Part("Pegs"));
        Sheet = all.Part("Sheet", TeamSheet.Width, TeamSheet.Height).Object.Add(new TeamSheet(game, search));
        Sheet.Object.Get<Area>().Pivot = new(0.5f, 1);
        Sheet.Object.Add(new Tint());
        Sheet.Object.IsOn = false;
        Gull = all.Part("Gull").Object.Add(new RopeGull(FindPerch, Stand));
        _scroll.Scrolled += ShowSeen;
        Fit();
    }

    protected override void OnLateFrame()
    {
        if (Host.View.Window != _window) Fit();
    }

    protected override void OnSwitchedOn()
    {
        // If the rope was switched off while the panel moved to another team, that animation has stopped halfway. So finish it.
        if (_open is null) return;
        foreach (var hanging in _hangings) hanging.Part = hanging == _open ? 1 : 0;
        Sheet.Object.Scale = Vector2.One;
        Arrange();
    }

    void Fit()
    {
        _window = Host.View.Window;
        FitToWindow(_scroll, ViewHeight, ViewMiddle);
        Arrange();
    }

    /// <summary>
    /// Places a scrollable row so that it begins at the left edge of the design sheet, and reaches to the right end of the window.
    /// </summary>
    /// <param name="middle">The distance of the row's middle from the top of the page.</param>
    /// <returns>The width of the window.</returns>
    internal static float FitToWindow(ScrollView row, float height, float middle)
    {
        var width = Math.Max(row.Host.View.Window.X, View.Size.X);
        row.Sized((View.Size.X + width) / 2, height).At((width - View.Size.X) / 4, View.Size.Y / 2 - middle);
        return width;
    }

    void Choose(Hanging hanging)
    {
        if (hanging.Team == search.Chosen) return;
        search.Choose(hanging.Team);
        _turn?.Stop();
        _turn = Run(Turn());

        // Folds the panel to the size of a pennant, and unfolds it in place of the chosen team's pennant.
        IEnumerator<Wait> Turn()
        {
            _scroll.Stop();
            Sheet.Object.StopTweens();
            yield return Wait.For(Sheet.Object.TweenScale(Folded, FoldSeconds).Ease(Easing.InQuad).InRealTime());
            if (_open?.Pennant is { } last)
            {
                last.Object.IsOn = true;
                last.Stir(-300);
            }
            _open = hanging;
            Sheet.Show(hanging.Team);
            // The pennant disappears, so give its keyboard focus to the button in the panel.
            if (hanging.Pennant is { } pennant && Host.Focus.IsIn(pennant.Object)) Host.Focus.Set(Sheet.JoinButton);
            Unfold();
            foreach (var other in _hangings) other.PartBefore = other.Part;
            var start = _scroll.Content.Object.Position.X;
            yield return Wait.For(Object.TweenNumber(0, 1, UnfoldSeconds, part =>
            {
                if (_open != hanging) return;
                foreach (var other in _hangings) other.Part = float.Lerp(other.PartBefore, other == hanging ? 1 : 0, part);
                Arrange();
                Reveal(start, part);
            }).Ease(Easing.OutCubic).InRealTime());
        }
    }

    /// <summary>Scrolls just far enough to show the whole panel. Called repeatedly while the panel unfolds.</summary>
    void Reveal(float start, float part)
    {
        const float Margin = 32;
        var left = Begin + _hangings.TakeWhile(hanging => hanging != _open).Sum(static hanging => hanging.Length);
        var most = Begin - left;
        var least = Math.Min(most, _scroll.Area.Width - Margin - left - Pitch - Unfolded);
        var content = _scroll.Content.Object;
        var goal = Math.Clamp(start, _scroll.Area.Min.X + least, _scroll.Area.Min.X + most);
        content.Position = content.Position with { X = float.Lerp(start, goal, part) };
    }

    void Unfold(float delay = 0)
    {
        _open!.Pennant?.Object.IsOn = false;
        Sheet.Object.StopTweens();
        Sheet.Object.Scale = Folded;
        Sheet.Object.TweenScale(1, UnfoldSeconds).Ease(Easing.OutBack).Delay(delay).InRealTime();
    }

    /// <summary>Updates the positions of the rope, the pegs and everything that hangs on them.</summary>
    void Arrange()
    {
        var x = Begin;
        // Begin far to the left, so that the rope comes from behind the menu's rail.
        var rope = x - Pitch * (3 + MathF.Ceiling(_scroll.Area.Width / Pitch));
        (_usedPieces, _usedPegs) = (0, 0);
        foreach (var hanging in _hangings)
        {
            var part = hanging.Part;
            // The panel has pegs of its own. The peg at its left end only holds the pennant before it, so leave that peg out if the panel
            // is the first on the rope.
            if (hanging != _hangings[0] || part < 1) AddPeg(x);
            LeadTo(x + FirstHold * part);
            LeadTo(x + Unfolded * part);
            hanging.Pennant?.Object.Position = new(x + Pitch / 2, -PennantY);
            if (hanging == _open) Sheet.Object.Position = new(x + 12 + TeamSheet.Width / 2, -RopeY);
            x += hanging.Length;
        }
        if (_hangings is not []) AddPeg(x);
        _scroll.Content.Width = x + 52;
        for (var end = Math.Max(x, _scroll.Area.Width) + 3 * Pitch; rope < end;) LeadTo(rope + Pitch);
        foreach (var piece in _pieces.Skip(_usedPieces)) piece.IsOn = false;
        foreach (var peg in _pegs.Skip(_usedPegs)) peg.IsOn = false;
        ShowSeen();

        void AddPeg(float at)
        {
            LeadTo(at);
            Take(_pegs, _front, "teams/peg", _usedPegs++).Position = new(at, -PegY);
        }

        void LeadTo(float to)
        {
            while (to - rope > 1.5f * Pitch) AddPiece(Pitch);
            if (to - rope > 1) AddPiece(to - rope);
        }

        void AddPiece(float length)
        {
            // The rope sags, so the ends of a piece are above its middle. Short pieces sag less.
            const float EndsAbove = 8;
            var piece = Take(_pieces, _rope, "teams/rope", _usedPieces++);
            piece.Scale = new(length / Pitch, Math.Min(1, length / Pitch + 0.3f));
            piece.Position = new(rope + length / 2, EndsAbove * (1 - piece.Scale.Y) - RopeY);
            rope += length;
        }

        static SceneObject Take(List<SceneObject> pool, Area on, string picture, int number)
        {
            if (number == pool.Count) pool.Add(on.Picture(picture).Object);
            pool[number].IsOn = true;
            return pool[number];
        }
    }

    /// <summary>Creates pennants when they come near the view, and switches off those that are further away.</summary>
    void ShowSeen()
    {
        var x = Begin;
        foreach (var hanging in _hangings)
        {
            var isSeen = IsSeen(x + Pitch / 2, -Pitch);
            if (isSeen && hanging.Pennant is null) Hang(hanging, x);
            hanging.Pennant?.Object.IsOn = isSeen && hanging != _open;
            x += hanging.Length;
        }
    }

    void Hang(Hanging hanging, float x)
    {
        var place = _cloths.Part("Pennant");
        hanging.Pennant = place.Object.Add(new Pennant(game));
        hanging.Pennant.Show(hanging.Team, hindrance: search.FindHindrance(hanging.Team));
        place.Object.Position = new(x + Pitch / 2, -PennantY);
        place.MakeButton(() => Choose(hanging));
    }

    /// <summary>
    /// Returns whether a position on the rope is in the view, at least this far from its edges. If the margin is negative, the position can
    /// also be that far outside the view.
    /// </summary>
    bool IsSeen(float x, float margin)
    {
        var seen = Stand(x);
        return seen > margin && seen < _scroll.Area.Width - margin;
    }

    /// <summary>Returns how far a position on the rope currently is from the view's left edge.</summary>
    float Stand(float x) => x + _scroll.Content.Object.Position.X - _scroll.Area.Min.X;

    /// <summary>
    /// Returns where the gull sits on the peg with this number, counted from 0, or null if there is no such peg. If the rope has fewer than
    /// two pegs, the number after the last one stands for a position on the rope itself.
    /// </summary>
    Vector2? FindPerch(int number) =>
        number < _usedPegs ? _pegs[number].Position + new Vector2(0, 8)
        : number == _usedPegs && _usedPegs < 2 ? new(1056, 6 - RopeY)
        : null;

    sealed class Hanging(ExistingClans team)
    {
        public ExistingClans Team => team;

        public Pennant? Pennant { get; set; }

        /// <summary>How far the team is unfolded from pennant to panel, from 0 to 1.</summary>
        public float Part { get; set; }

        /// <summary>The value of <see cref="Part"/> when the current animation began.</summary>
        public float PartBefore { get; set; }

        /// <summary>The length of rope that the team takes.</summary>
        public float Length => Pitch + Unfolded * Part;
    }
}
