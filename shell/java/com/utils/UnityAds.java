package com.utils;

/** An advertising network with a plain and a rewarded video, which it loads as soon as it starts. */
public final class UnityAds {
    private static final UnityAds INSTANCE = new UnityAds();

    private final Advertisement plain = new Advertisement();
    private final Advertisement rewarded = new Advertisement();

    private native void onVideoAdFinished(boolean watched);

    public static UnityAds getInstance() {
        return INSTANCE;
    }

    public boolean hasCachedRewardedVideoAd(String placement) {
        return find(placement).isReady();
    }

    public void showRewardedVideoAd(String placement) {
        Phone.note("UnityAds.showRewardedVideoAd", placement);
        find(placement).showVideo(this::onVideoAdFinished);
    }

    private Advertisement find(String placement) {
        return placement.equals("rewardedVideo") ? rewarded : plain;
    }

    private UnityAds() {
        plain.load();
        rewarded.load();
    }
}
