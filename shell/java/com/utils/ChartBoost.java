package com.utils;

/** An advertising network with interstitials and rewarded videos. All its locations are one. */
public final class ChartBoost {
    private static final ChartBoost INSTANCE = new ChartBoost();
    private static final int REWARD = 1;

    private final Advertisement interstitial = new Advertisement();
    private final Advertisement video = new Advertisement();

    private native void onInterstitialFinished();
    private native void onDidShowRewardedVideoAd(String location, int reward);

    public static ChartBoost getInstance() {
        return INSTANCE;
    }

    public void cacheInterstitial(String location) {
        Phone.note("ChartBoost.cacheInterstitial", location);
        interstitial.load();
    }

    public boolean showInterstitial(String location) {
        Phone.note("ChartBoost.showInterstitial", location);
        return interstitial.show(watched -> onInterstitialFinished());
    }

    public void cacheRewardedVideoAd(String location) {
        Phone.note("ChartBoost.cacheRewardedVideoAd", location);
        video.load();
    }

    public boolean hasCachedRewardedVideoAd(String location) {
        return video.isReady();
    }

    public void showRewardedVideoAd(String location) {
        Phone.note("ChartBoost.showRewardedVideoAd", location);
        video.showVideo(watched -> onDidShowRewardedVideoAd(location, watched ? REWARD : 0));
    }

    private ChartBoost() {}
}
