package android.content.res;

/** On a desktop the assets are plain files, which the native side finds without help; this only stands for them. */
public final class AssetManager {}
