package com.utils;

import java.awt.Color;
import java.awt.Font;
import java.awt.FontMetrics;
import java.awt.Graphics2D;
import java.awt.RenderingHints;
import java.awt.image.BufferedImage;
import java.nio.ByteBuffer;

/** Draws texts in the system's own font, which has the characters that the game's fonts lack. */
public final class SystemText {
    private static final SystemText INSTANCE = new SystemText();

    static {
        System.setProperty("java.awt.headless", "true"); // the window is not Java's
    }

    public static SystemText getInstance() {
        return INSTANCE;
    }

    /**
     * White on nothing, each line in the middle. Returns the width and the height as whole numbers of four bytes, then
     * red, green, blue and alpha of each pixel, premultiplied, the top row first. Null when there is nothing to see.
     */
    public byte[] draw(String text, int size) {
        BufferedImage probe = new BufferedImage(1, 1, BufferedImage.TYPE_INT_ARGB_PRE);
        Font font = new Font(Font.SANS_SERIF, Font.PLAIN, size);
        FontMetrics metrics = probe.createGraphics().getFontMetrics(font);
        String[] lines = text.split("\n");
        int width = 0;
        for (String line : lines) {
            width = Math.max(width, metrics.stringWidth(line));
        }
        int height = metrics.getHeight() * lines.length;
        if (width == 0 || height == 0) {
            return null;
        }

        BufferedImage image = new BufferedImage(width, height, BufferedImage.TYPE_INT_ARGB_PRE);
        Graphics2D graphics = image.createGraphics();
        graphics.setRenderingHint(
                RenderingHints.KEY_TEXT_ANTIALIASING, RenderingHints.VALUE_TEXT_ANTIALIAS_ON);
        graphics.setFont(font);
        graphics.setColor(Color.WHITE);
        int baseline = metrics.getAscent();
        for (String line : lines) {
            graphics.drawString(line, (width - metrics.stringWidth(line)) / 2, baseline);
            baseline += metrics.getHeight();
        }
        graphics.dispose();

        ByteBuffer answer = ByteBuffer.allocate(8 + width * height * 4);
        answer.putInt(width).putInt(height);
        int[] pixels = (int[]) image.getRaster().getDataElements(0, 0, width, height, null);
        for (int argb : pixels) {
            answer.putInt(Integer.rotateLeft(argb, 8));
        }
        return answer.array();
    }

    private SystemText() {}
}
