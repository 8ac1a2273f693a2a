package com.utils;

/** An advertising network with interstitials, rewarded ads, which it loads unasked, and a banner that is only noted. */
public final class Admob {
    private static final Admob INSTANCE = new Admob();

    private final Advertisement interstitial = new Advertisement();
    private final Advertisement rewarded = new Advertisement();

    private native void interstitialFinishedCallback();
    private native void rewardedFinishedCallback(boolean earned);

    public static Admob getInstance() {
        return INSTANCE;
    }

    public void CacheInterstitial() {
        Phone.note("Admob.CacheInterstitial");
        interstitial.load();
    }

    public boolean ShowInterstitial() {
        Phone.note("Admob.ShowInterstitial");
        return interstitial.show(watched -> interstitialFinishedCallback());
    }

    public boolean HasCachedRewarded() {
        return rewarded.isReady();
    }

    public void ShowRewarded() {
        Phone.note("Admob.ShowRewarded");
        rewarded.showVideo(this::rewardedFinishedCallback);
    }

    public void SetBannerPosition(int position) {
        Phone.note("Admob.SetBannerPosition", position);
    }

    public void SetBannerVisible(boolean visible) {
        Phone.note("Admob.SetBannerVisible", visible);
    }

    private Admob() {
        rewarded.load();
    }
}
